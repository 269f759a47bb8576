/*
 * Hands the import to a caller in two parts, an action to list and a dialog to render. They share
 * the `isOpen` of one call, so a caller that shows the action must render the dialog of that same
 * call too.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { Roles } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import type { Action } from "@/kit/actions/Actions";

const EventImpotFromPlxModal = whenWanted(
  async () => (await import("./EventImpotFromPlxModal")).EventImpotFromPlxModal,
);

/** The action, for those who may import, and its dialog. */
export function usePlxImport() {
  const { t } = useTranslation("events");
  const user = useAppSelector((state) => state.auth.user);
  const [isOpen, setIsOpen] = useState(false);
  const mayImport = Roles.is_ks_support_or_dev(user?.ksRole) || user?.clientRoles?.flagCanImportPlxEvents;
  const action: Action = { label: t("list.importFromPlx"), startIcon: "download", onClick: () => setIsOpen(true) };
  // Without the right there is no action, and so nothing that could open the dialog.
  return {
    action: mayImport ? action : undefined,
    dialog: isOpen && <EventImpotFromPlxModal onClose={() => setIsOpen(false)} />,
  };
}
