/*
 * Offers the snooze presets as buttons, and a press on one sends its moment at once, without a
 * further question. Closing is left to the caller, as choosing a preset calls only `onSnooze`.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SNOOZE_PRESETS } from "./snooze-presets";

interface SnoozeDialogProps {
  itemTitle?: string;
  /** Gets the moment as ISO text. */
  onSnooze: (until: string) => void;
  /**
   * Disables the presets and the cancel button, so that no second moment is sent while the first
   * is under way.
   */
  isLoading?: boolean;
  onClose: () => void;
}

export function SnoozeDialog({ itemTitle, onSnooze, isLoading = false, onClose }: SnoozeDialogProps) {
  // The moment is reckoned at the press and not when the dialog opens, so one left open for ten
  // minutes still counts from the press.
  const { t } = useTranslation("socialWork", { keyPrefix: "snooze" });
  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("title")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" disabled={isLoading} onClick={onClose}>
          {t("cancel")}
        </Button>
      }
    >
      {itemTitle && <p className="tw:mb-1 tw:truncate tw:font-medium">{itemTitle}</p>}
      <p className="tw:mb-4 tw:text-ink-soft">{t("description")}</p>
      <div className="tw:grid tw:gap-2 tw:sm:grid-cols-2">
        {Object.entries(SNOOZE_PRESETS).map(([name, momentAfter]) => (
          <Button
            key={name}
            variant="tertiary"
            data-confirms
            disabled={isLoading}
            onClick={() => onSnooze(momentAfter(new Date()).toISOString())}
          >
            {t(`presets.${name}`)}
          </Button>
        ))}
      </div>
    </BaseModal>
  );
}
