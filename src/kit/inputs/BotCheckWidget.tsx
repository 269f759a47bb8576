import { useEffect, useEffectEvent, useImperativeHandle, useRef, type Ref } from "react";
import { loadBotCheckScript, type ChallengeSettings } from "./bot-check-script";

const ACTION = "turnstile-spin-v2";

export interface BotCheckHandle {
  /** Asks for a new challenge: a token is good for one submission. */
  reset: () => void;
}

interface BotCheckWidgetProps extends Partial<Pick<ChallengeSettings, "theme" | "size">> {
  siteKey?: string;
  /** The address of the widget's own script. */
  script: string;
  /** Receives the token, and null when there is none any more. */
  onToken: (token: string | null) => void;
  className?: string;
  ref?: Ref<BotCheckHandle>;
}

/** The Turnstile widget, which gives a form its proof that a person fills it in. */
export function BotCheckWidget({
  siteKey,
  script,
  onToken,
  theme = "auto",
  size = "normal",
  className,
  ref,
}: BotCheckWidgetProps) {
  const box = useRef<HTMLDivElement>(null);
  const widget = useRef<string>(undefined);
  const report = useEffectEvent(onToken);

  useImperativeHandle(ref, () => ({
    reset() {
      if (widget.current) window.turnstile?.reset(widget.current);
      onToken(null);
    },
  }));

  useEffect(() => {
    const element = box.current;
    if (!siteKey || !element) return;
    let isGone = false;
    loadBotCheckScript(script)
      .then(() => {
        if (isGone) return;
        widget.current = window.turnstile?.render(element, {
          sitekey: siteKey,
          action: ACTION,
          theme,
          size,
          callback: (token) => report(token),
          "error-callback": () => report(null),
          "expired-callback": () => report(null),
        });
      })
      .catch(() => !isGone && report(null));
    return () => {
      isGone = true;
      if (widget.current) window.turnstile?.remove(widget.current);
      widget.current = undefined;
    };
  }, [siteKey, script, theme, size]);

  return siteKey ? <div ref={box} data-action={ACTION} className={className} /> : null;
}
