/*
 * Draws a voice call entirely from its props: the status line, the time left, the latest captions
 * and the buttons. It keeps no state, so each press goes to the owner through a callback and shows
 * once new props come back.
 */
import { Mic, MicOff, PhoneOff } from "lucide-react";
import { useTranslation } from "react-i18next";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { activityOf, clock, type VoiceState } from "./voice/voice-call";

/**
 * The call's state without its `failure`, in whose place the owner passes words ready to be shown.
 */
interface AssistantVoiceViewProps extends Omit<VoiceState, "failure"> {
  /** Why the call failed. */
  message: string | null;
  onEnd: () => void;
  onToggleMute: () => void;
  onDismiss: () => void;
  dismissLabel: string;
  /**
   * Shown once the call is over, unless there is a `message`.
   */
  endedMessage: string;
}

export function AssistantVoiceView(props: AssistantVoiceViewProps) {
  // Only the last two captions are drawn, with their role as the key, so those two have to come
  // from different roles.
  const { status, captions, muted, message, secondsLeft, endedMessage } = props;
  const { t } = useTranslation("agent");
  const isLive = status === "live";
  // From here on the buttons to mute and to end are gone, and dismissing becomes the primary
  // action.
  const isOver = status === "ended" || status === "failed";
  // Picks the text under `call.` while the call isn't over; "muted" also stills the mark.
  const activity = activityOf(props);
  return (
    <div className="tw:flex tw:flex-col tw:items-center tw:gap-4 tw:py-4 tw:text-center">
      <AssistantMark size={56} isActive={!isOver && activity !== "muted"} />
      <div>
        <p role={message ? "alert" : "status"} className="tw:max-w-[44ch] tw:font-medium tw:text-balance">
          {isOver ? (message ?? endedMessage) : t(`call.${activity}`)}
        </p>
        {isLive && secondsLeft !== null && (
          <p className="tw:mt-0.5 tw:text-xs tw:text-ink-soft tw:tabular-nums">
            {t("call.timeLeft", { time: clock(secondsLeft) })}
          </p>
        )}
      </div>
      {captions.slice(-2).map(({ role, text }) => (
        <p key={role} className={cn("tw:max-w-[52ch] tw:wrap-anywhere", role === "user" && "tw:text-ink-soft")}>
          {text}
        </p>
      ))}
      <div className="tw:flex tw:flex-wrap tw:justify-center tw:gap-2">
        {isLive && (
          <Button
            variant="tertiary"
            startIcon={muted ? <MicOff aria-hidden size={16} /> : <Mic aria-hidden size={16} />}
            onClick={props.onToggleMute}
          >
            {t(muted ? "call.unmute" : "call.mute")}
          </Button>
        )}
        {!isOver && (
          <Button variant="secondary" startIcon={<PhoneOff aria-hidden size={16} />} onClick={props.onEnd}>
            {t("call.end")}
          </Button>
        )}
        <Button variant={isOver ? "primary" : "ghost"} onClick={props.onDismiss}>
          {props.dismissLabel}
        </Button>
      </div>
    </div>
  );
}
