/*
 * Offers the ways to give feedback as buttons and opens the matching dialog, which is loaded
 * separately from the banner. A single state value says which dialog is open, so there is at most
 * one at a time. Both dialogs report back through thank, which switches the banner to its
 * thank-you text and tells the parent.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { whenWanted } from "@/kernel/when-wanted";
import { hasAgentAccess } from "@/assistant/agent-access";
import { useAppSelector } from "@/kernel/store/store";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { GradientOutlineButton } from "./GradientOutlineButton";

// The home loads without its forms.
const WrittenFeedbackDialog = whenWanted(async () => (await import("./WrittenFeedbackDialog")).WrittenFeedbackDialog);
const FeedbackAgentDialog = whenWanted(async () => (await import("./FeedbackAgentDialog")).FeedbackAgentDialog);

/**
 * "write" opens the written form; the other two open the same agent dialog and only decide how it
 * starts.
 */
type Way = "write" | "chat" | "voice";
const icons: Record<Way, IconName> = { write: "edit", chat: "chat-bubble", voice: "microphone-2" };

/** Invites feedback on the dashboard: in writing, or in a chat or a call with the assistant. */
export function DashboardFeedbackBanner({ onSubmitted }: { onSubmitted?: () => void }) {
  const { t } = useTranslation();
  const hasAssistant = useAppSelector((state) => hasAgentAccess(state.auth.user));
  // Without access to the assistant only the written form is offered, so the agent dialog can't be
  // opened from here.
  const ways: Way[] = hasAssistant ? ["write", "chat", "voice"] : ["write"];
  // Undefined means that no dialog is open.
  const [way, setWay] = useState<Way>();
  const [isSent, setIsSent] = useState(false);

  // Leaves the dialog open, since closing is reported separately. isSent is never set back, yet
  // the buttons stay, so more feedback can follow and onSubmitted may run more than once.
  function thank(): void {
    setIsSent(true);
    onSubmitted?.();
  }

  return (
    <SurfaceCard
      as="section"
      aria-label={t("dashboardFeedback.dialogTitle")}
      className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-3 tw:md:py-4"
    >
      <div className="tw:grow tw:basis-64" aria-live="polite">
        <p className="tw:flex tw:items-center tw:gap-2 tw:font-semibold">
          {isSent && <Icon name="tick-circle" className="tw:text-positive" />}
          {t(isSent ? "dashboardFeedback.chat.recorded" : "dashboardFeedback.title")}
        </p>
        <p className="tw:mt-0.5 tw:text-sm tw:text-ink-soft">
          {t(isSent ? "dashboardFeedback.more" : "dashboardFeedback.invitation")}
        </p>
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-2 tw:max-sm:grow">
        {ways.map((each) => (
          <GradientOutlineButton key={each} className="tw:grow" onClick={() => setWay(each)}>
            <Icon name={icons[each]} className="tw:text-accent" />
            {t(`dashboardFeedback.ways.${each}`)}
          </GradientOutlineButton>
        ))}
      </div>

      {way === "write" && <WrittenFeedbackDialog onSent={thank} onClose={() => setWay(undefined)} />}
      {way && way !== "write" && (
        <FeedbackAgentDialog
          startsWith={way}
          onClose={(hasSent) => {
            // The agent dialog reports only as it closes, and closing it with nothing recorded
            // leaves the banner's text unchanged.
            setWay(undefined);
            if (hasSent) thank();
          }}
        />
      )}
    </SurfaceCard>
  );
}
