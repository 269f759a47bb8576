/*
 * Offers cancel and confirm for one item and hands that item to `handleDeactivate` on
 * confirmation; any other action cancels. The value in `deleting` both opens the dialog and is
 * what gets confirmed, so it must be truthy, and the caller closes the dialog by clearing it.
 * While `isLoading` holds, the cancel button is disabled and a request to close is ignored.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { ActionModal } from "../dialogs/ActionModal";

const looks = {
  deactivate: { icon: "ban", variant: "secondary" },
  activate: { icon: "check", variant: "primary" },
  send: { icon: "send", variant: "primary" },
  delete: { icon: "trash", variant: "secondary" },
} as const;

interface ModalDeactivateProps<Item> {
  /** What is being confirmed; the dialog is open while there is one. */
  deleting: Item | null | undefined | false;
  header?: ReactNode;
  content?: ReactNode;
  deactivateLabel?: string;
  cancelLabel?: string;
  /**
   * Sets the icon and variant, not the label.
   */
  actionType?: keyof typeof looks;
  handleDeactivate: (item: Item) => void;
  handleCancelDeactivate: () => void;
  isLoading?: boolean;
}

/** Asks before something is deactivated, activated, sent or deleted. */
export function ModalDeactivate<Item>({
  deleting,
  header,
  content,
  deactivateLabel,
  cancelLabel,
  actionType,
  handleDeactivate,
  handleCancelDeactivate,
  isLoading = false,
}: ModalDeactivateProps<Item>) {
  const { t } = useTranslation();
  // Picks the look from the label when `actionType` is missing: "Activate", or its translation,
  // gives the check icon, while "Remove" or no label at all falls through to the `delete` look.
  const named = (["deactivate", "activate"] as const).find(
    (action) => deactivateLabel === t(action) || deactivateLabel?.toLowerCase() === action,
  );
  return (
    <ActionModal
      isOpen={Boolean(deleting)}
      header={header}
      content={content || t("deactivateModal.defaultContent")}
      actions={[
        { value: "cancel", label: cancelLabel ?? t("cancel"), disabled: isLoading },
        {
          value: "confirm",
          label: deactivateLabel ?? t("delete"),
          loading: isLoading,
          ...looks[actionType ?? named ?? "delete"],
        },
      ]}
      onAction={(action) => (action === "confirm" && deleting ? handleDeactivate(deleting) : handleCancelDeactivate())}
      onClose={() => isLoading || handleCancelDeactivate()}
    />
  );
}
