/*
 * Draws a fixed button that opens the help desk, either the usual one or a picture if the
 * white-label configuration asks for it. Both share one click handler, so a help desk that fails
 * to open is reported the same way.
 */
import { useTranslation } from "react-i18next";
import { useIsMobile } from "@/kernel/frame/mobile-layout";
import { getWhiteLabelConfig } from "@/kernel/frame/white-label";
import { SUPPORT_EMAIL } from "@/kernel/support";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { showToast } from "@/kit/popups/toast";
import { openHelpDesk } from "./help-desk";

/** Opens the help desk; a white-label partner may have a picture in place of the button. */
export function HelpButton() {
  const { t } = useTranslation();
  const isMobile = useIsMobile();
  const open = () =>
    openHelpDesk().catch(() => showToast(t("helpBlocked", { email: SUPPORT_EMAIL }), "error", { id: "helpBlocked" }));
  if (getWhiteLabelConfig().global?.behavior?.displayCustomZendeskButton)
    return (
      <button
        type="button"
        data-help-button
        onClick={open}
        className="help-button tw:fixed tw:right-5 tw:bottom-4 tw:z-(--z-overlay) tw:rounded-full"
      >
        <img src="/resources/images/zendesk-help.svg" alt={t("help")} width={64} height={64} />
      </button>
    );
  // On mobile only the icon is drawn, so `aria-label` has to carry the button's name.
  return (
    <Button
      variant="tertiary"
      size={isMobile ? "icon" : "default"}
      aria-label={t("help")}
      data-help-button
      onClick={open}
      startIcon={<Icon name="question" size={22} />}
      className="help-button tw:fixed tw:right-5 tw:bottom-3.25 tw:z-(--z-overlay) tw:h-11 tw:min-w-11 tw:rounded-full tw:text-lg tw:shadow-floating"
    >
      {isMobile ? null : t("help")}
    </Button>
  );
}
