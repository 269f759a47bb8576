import { useMutation } from "@tanstack/react-query";
import { lazy, Suspense, useState } from "react";
import { useTranslation } from "react-i18next";
import { hasAgentAccess } from "@/assistant/agent-access";
import { reportApiError } from "@/kernel/store/notices";
import { useAppSelector } from "@/kernel/store/store";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Textarea } from "@/kit/inputs/Textarea";
import { FEEDBACK_MAX_LENGTH, submitDashboardFeedback } from "./feedback";
import { GradientOutlineButton } from "./GradientOutlineButton";

const FeedbackAgentDialog = lazy(() => import("./FeedbackAgentDialog"));

type Way = "write" | "chat" | "voice";
const icons: Record<Way, IconName> = { write: "edit", chat: "chat-bubble", voice: "microphone-2" };

/** Invites feedback on the dashboard: in writing, or in a chat or a call with the assistant. */
export function DashboardFeedbackBanner({ onSubmitted }: { onSubmitted?: () => void }) {
  const { t } = useTranslation();
  const hasAssistant = useAppSelector((state) => hasAgentAccess(state.auth.user));
  const ways: Way[] = hasAssistant ? ["write", "chat", "voice"] : ["write"];
  const [way, setWay] = useState<Way>();
  const [text, setText] = useState("");
  const [isSent, setIsSent] = useState(false);

  function close(hasSent: boolean): void {
    setWay(undefined);
    if (!hasSent) return;
    setIsSent(true);
    onSubmitted?.();
  }

  const sending = useMutation({
    mutationFn: submitDashboardFeedback,
    onSuccess(hasSent) {
      setText("");
      close(hasSent);
    },
    onError: (failure) => reportApiError(failure),
  });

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

      <BaseModal
        isOpen={way === "write"}
        destroyOnClose
        onClose={() => !sending.isPending && close(false)}
        title={t("dashboardFeedback.dialogTitle")}
        actions={
          <>
            <Button variant="tertiary" disabled={sending.isPending} onClick={() => close(false)}>
              {t("cancel")}
            </Button>
            <Button disabled={!text.trim()} isLoading={sending.isPending} onClick={() => sending.mutate(text)}>
              {t("dashboardFeedback.write.send")}
            </Button>
          </>
        }
      >
        <FormControl
          label={t("dashboardFeedback.write.label")}
          htmlFor="feedback"
          hint={t("dashboardFeedback.write.hint")}
        >
          <Textarea
            id="feedback"
            data-autofocus
            autoResize
            rows={5}
            maxLength={FEEDBACK_MAX_LENGTH}
            readOnly={sending.isPending}
            value={text}
            onChange={(event) => setText(event.target.value)}
          />
        </FormControl>
      </BaseModal>
      <Suspense>{way && way !== "write" && <FeedbackAgentDialog startsWith={way} onClose={close} />}</Suspense>
    </SurfaceCard>
  );
}
