/*
 * Takes a performance code and a brand, has the server make an event of them and leads to that
 * event's details. The form's values go through `useWrite` to `importPlxPerformance`, whose
 * normalized event is handed to `ADD_EVENT` before the page changes.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { brandSource } from "@/brands/BrandPicker";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { apiClient } from "@/kernel/api/api-client";
import { ADD_EVENT } from "@/kernel/events/event-actions";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { eventKeys } from "@/kernel/events/event-service";
import { normalizeEventResource, type EventResource } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { TextField } from "@/kit/form/TextField";

/**
 * The brand goes into the path and the code into the body. The event lies one `data` deeper than
 * the response's own, hence `data.data`.
 */
async function importPlxPerformance(brandId: string, performanceCode: string, attempt: Attempt) {
  const path = `v1/plx/brand/${brandId}/performances`;
  const { data } = await apiClient.post<{ data: EventResource }>(path, { attributes: { performanceCode } }, attempt);
  return normalizeEventResource(data.data);
}

/** Makes an event of a performance that is run in the outside ticketing system. */
export function EventImpotFromPlxModal({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("events");
  const goOn = useGoOn();
  const selected = useFrameNavigation().viewer.brand;
  // The brand selected in the frame is a first choice that the user can change; without one the
  // required field starts out empty.
  const initialValues = { performanceCode: "", brand: selected?.id ?? "" };
  const importPerformance = useWrite({
    // A code pasted as "AB12 " is sent as "AB12".
    write: ({ brand, performanceCode }: typeof initialValues, attempt) =>
      importPlxPerformance(brand, performanceCode.trim(), attempt),
    // Goes by the brand that was submitted, which needn't be the one selected in the frame.
    refreshes: ({ brand }) => ({ brandId: brand, queryKey: eventKeys.list }),
    onSuccess(event) {
      ADD_EVENT(event);
      return goOn(`/event/${event.id}/details`);
    },
  });

  return (
    <FormDialog
      size="sm"
      containerId="import-from-plx-modal-body"
      title={t("list.importFromPlx")}
      submitLabel={t("plxImport.submit")}
      initialValues={initialValues}
      onSubmit={importPerformance}
      onClose={onClose}
    >
      <TextField
        name="performanceCode"
        id="scroll-to-import-plx-performance-code"
        label={t("plxImport.performanceCode")}
        required
        isFirst
      />
      <SearchField
        name="brand"
        id="scroll-to-import-plx-brand"
        label={t("container.brand")}
        source={brandSource}
        known={selected ? [{ value: selected.id, label: selected.displayName }] : []}
        required
      />
    </FormDialog>
  );
}
