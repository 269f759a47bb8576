/*
 * Shows a button that opens the import dialog, to users who pass the role check or carry the
 * import flag, and renders nothing for others.
 */
import { lazy, Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { Roles } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";

/**
 * `lazy` needs a module with a default export; the modal is a named one, so it is wrapped.
 */
const EventImpotFromPlxModal = lazy(async () => ({
  default: (await import("./EventImpotFromPlxModal")).EventImpotFromPlxModal,
}));

export function ImportFromPlxButton() {
  const { t } = useTranslation("events");
  const user = useAppSelector((state) => state.auth.user);
  const [isOpen, setIsOpen] = useState(false);
  // Stays below the hooks, which React must meet in the same order on every render.
  if (!Roles.is_ks_support_or_dev(user?.ksRole) && !user?.clientRoles.flagCanImportPlxEvents) return null;
  return (
    <>
      <Button variant="tertiary" startIcon={<Icon name="download" />} onClick={() => setIsOpen(true)}>
        {t("list.importFromPlx")}
      </Button>
      <Suspense>{isOpen && <EventImpotFromPlxModal onClose={() => setIsOpen(false)} />}</Suspense>
    </>
  );
}
