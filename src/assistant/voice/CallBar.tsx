/*
 * Draws the state of a call and hands clicks back to it, keeping no state of its own. The activity
 * chosen by activityOf sets both the status text and whether the mark looks active. The remaining
 * time and the mute button appear only while the call is live, whereas the button to end it is
 * there from the start, so a user can also give up while it connects. A phrase that approves an
 * action takes the place of the caption until it is cleared.
 */
import { Mic, MicOff, PhoneOff } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import type { TabsCall } from "./useTabsCall";
import { activityOf, clock } from "./voice-call";

/** A call in progress beside its conversation: what goes on, the last words, and its controls. */
export function CallBar({ call }: { call: TabsCall }) {
  const { t } = useTranslation("agent");
  const { status, muted, secondsLeft, captions, phrase } = call;
  const activity = activityOf(call);
  // A caption grows as long as the same side speaks, so the text below shows its last 160
  // characters, where the newest words are.
  const caption = captions.at(-1);
  const mute = t(muted ? "call.unmute" : "call.mute");
  return (
    <section
      aria-label={t("call.title")}
      className="tw:flex tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:border-accent-line tw:bg-accent-soft tw:p-2.5"
    >
      <div className="tw:flex tw:items-center tw:gap-2">
        <AssistantMark size={32} isActive={activity !== "muted"} className="tw:bg-surface" />
        <div className="tw:min-w-0 tw:grow">
          <output className="tw:block tw:truncate tw:font-medium">{t(`call.${activity}`)}</output>
          {status === "live" && secondsLeft !== null && (
            <p className="tw:text-xs tw:text-ink-soft tw:tabular-nums">
              {t("call.timeLeft", { time: clock(secondsLeft) })}
            </p>
          )}
        </div>
        {status === "live" && (
          <Button variant="tertiary" size="icon" aria-label={mute} title={mute} onClick={call.toggleMute}>
            {muted ? <MicOff aria-hidden size={16} /> : <Mic aria-hidden size={16} />}
          </Button>
        )}
        <Button variant="secondary" size="md" startIcon={<PhoneOff aria-hidden size={16} />} onClick={call.end}>
          {t("call.end")}
        </Button>
      </div>
      {phrase ? (
        <p className="tw:text-sm tw:font-medium">{t("call.sayToApprove", { phrase })}</p>
      ) : (
        caption && <p className="tw:line-clamp-2 tw:text-sm tw:text-ink-soft">{caption.text.slice(-160)}</p>
      )}
    </section>
  );
}
