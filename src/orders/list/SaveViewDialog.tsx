/*
 * Asks for a name and posts it with the given filters to `path`, which is also named as what to
 * refresh afterwards.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { TextField } from "@/kit/form/TextField";
import type { OrderFilter } from "./order-filters";

interface SaveViewDialogProps {
  /** Where the event's views are kept. */
  path: string;
  filters: OrderFilter[];
  onClose: () => void;
}

export function SaveViewDialog({ path, filters, onClose }: SaveViewDialogProps) {
  const { t } = useTranslation("orders");
  const save = useWrite({
    // The name is trimmed only here, on its way out: " Box " is sent as "Box". The filters go
    // exactly as they were passed in.
    write: ({ name }: { name: string }, attempt) => apiClient.post(path, { name: name.trim(), filters }, attempt),
    refreshes: { path },
    success: t("savedViews.saved"),
  });
  return (
    <FormDialog
      size="sm"
      title={t("savedViews.saveViewLabel")}
      initialValues={{ name: "" }}
      onSubmit={save}
      onClose={onClose}
    >
      <TextField name="name" label={t("savedViews.viewNamePlaceholder")} required isFirst />
    </FormDialog>
  );
}
