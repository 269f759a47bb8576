import { useTranslation } from "react-i18next";
import { useIsMobile } from "@/kernel/frame/mobile-layout";
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { openHelpDesk } from "./help-desk";

/** Opens the help desk; a white-label partner may have a picture in place of the button. */
export function HelpButton() {
  const { t } = useTranslation();
  const isMobile = useIsMobile();
  if (getWhiteLabelConfig().global?.behavior?.displayCustomZendeskButton)
    return (
      <button
        type="button"
        data-help-button
        onClick={openHelpDesk}
        className="help-button tw:fixed tw:right-5 tw:bottom-4 tw:z-(--z-overlay) tw:rounded-full"
      >
        <img src="/resources/images/zendesk-help.svg" alt={t("help")} width={64} height={64} />
      </button>
    );
  return (
    <Button
      variant="tertiary"
      size={isMobile ? "icon" : "default"}
      aria-label={t("help")}
      data-help-button
      onClick={openHelpDesk}
      startIcon={<Icon name="question" size={22} />}
      className="help-button tw:fixed tw:right-5 tw:bottom-3.25 tw:z-(--z-overlay) tw:h-11 tw:min-w-11 tw:rounded-full tw:text-lg tw:shadow-floating"
    >
      {isMobile ? null : t("help")}
    </Button>
  );
}
