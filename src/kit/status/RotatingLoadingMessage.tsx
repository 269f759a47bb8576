/*
 * Shows one random message and swaps it every seven seconds. The text fades out first, and is
 * replaced only once it can't be seen.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";

/**
 * Each is the last part of a translation key under `preloader.messages`. At least two are needed,
 * as the current one is left out of the next pick.
 */
const MESSAGE_IDS = ["settingUp", "events", "tickets", "soundCheck", "almostThere"];
const ROTATION_MS = 7000;
/**
 * Matches the 400 ms transition in the classes; shorter, and the words would change while still
 * visible. It must stay below the rotation time.
 */
const FADE_MS = 400;

/**
 * Without an argument, as for the first message, all five can come up. Afterwards the state setter
 * passes the current one in, so four remain and the same message never follows itself.
 */
function pickMessage(except?: string): string {
  const others = MESSAGE_IDS.filter((id) => id !== except);
  return others[Math.floor(Math.random() * others.length)]!;
}

/** A line for a long wait that changes now and then, unless `messageId` fixes it. */
export function RotatingLoadingMessage({ messageId, className }: { messageId?: string; className?: string }) {
  const { t } = useTranslation();
  const [picked, setPicked] = useState(pickMessage);
  const [isFading, setFading] = useState(false);
  useEffect(() => {
    if (messageId) return;
    let fade: ReturnType<typeof setTimeout> | undefined;
    const rotation = setInterval(() => {
      setFading(true);
      fade = setTimeout(() => {
        setPicked(pickMessage);
        setFading(false);
      }, FADE_MS);
    }, ROTATION_MS);
    // Clears a fade that is under way too, and turns the opacity back on; otherwise a `messageId`
    // that arrives mid-fade would stay invisible.
    return () => {
      clearInterval(rotation);
      clearTimeout(fade);
      setFading(false);
    };
  }, [messageId]);
  return (
    <p
      aria-live="polite"
      className={cn(
        "full-page-loading-message tw:text-center tw:text-ink-soft tw:transition-opacity tw:duration-400",
        isFading && "is-fading tw:opacity-0",
        className,
      )}
    >
      {t(`preloader.messages.${messageId ?? picked}`)}
    </p>
  );
}
