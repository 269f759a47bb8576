/*
 * Shows the event's desk links in a dialog, limited to the screen kinds, with the texts for
 * listing and making them. It has no open state of its own: it is open as long as it is mounted,
 * so the parent must unmount it in onClose.
 */
import { useTranslation } from "react-i18next";
import { SCREEN_KINDS } from "@/desks/desk-kinds";
import { DeskLinksList } from "@/desks/DeskLinksList";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { backstageScreensWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useShowDayLabels } from "../useShowDayLabels";

/** The links for displays beside the stages, which show what is on and what is next. */
export function BackstageScreensDialog({ onClose }: { onClose: () => void }) {
  // The key prefix makes t("title") read screens.title, the same text that labels the action which
  // opens this dialog.
  const { t } = useTranslation("eventSmallItems", { keyPrefix: "screens" });
  // A second translator under another name, because the close label isn't among the screens texts.
  const { t: showDayT } = useShowDayLabels();
  const { eventId } = useWorkspace();
  useWalkthrough(backstageScreensWalkthrough);
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("title")}
      data-walkthrough={backstageScreensWalkthrough.anchors.dialog}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {showDayT("actions.close")}
        </Button>
      }
    >
      <p className="tw:mt-0 tw:mb-4 tw:text-ink-soft">{t("intro")}</p>
      <DeskLinksList
        eventId={eventId}
        kinds={SCREEN_KINDS}
        texts={{ title: t("listTitle"), make: t("new"), emptyTitle: t("emptyTitle"), emptyBody: t("emptyBody") }}
      />
    </BaseModal>
  );
}
