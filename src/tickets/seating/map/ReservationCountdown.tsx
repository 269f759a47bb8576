import { useEffect, useEffectEvent, useState } from "react";

interface ReservationCountdownProps {
  /** In minutes. */
  ttl: number;
  /** In milliseconds since the epoch. */
  ttlStart: number | string;
  /** The time goes where it has "{{time}}". */
  text: string;
  timeOnFinish: () => void;
}

export const ReservationCountdown = (props: ReservationCountdownProps) => <Countdown key={props.ttlStart} {...props} />;

const twoDigits = (figure: number) => String(Math.floor(figure)).padStart(2, "0");

/** Each tick reads the clock: a tab in the background gets fewer ticks than there are seconds. */
function Countdown({ ttl, ttlStart, text, timeOnFinish }: ReservationCountdownProps) {
  const [end] = useState(Number(ttlStart) + ttl * 60_000);
  const [now, setNow] = useState(Date.now);
  const finish = useEffectEvent(timeOnFinish);
  useEffect(() => {
    const ticker = setInterval(() => {
      setNow(Date.now());
      if (Date.now() < end) return;
      clearInterval(ticker);
      finish();
    }, 1000);
    return () => clearInterval(ticker);
  }, [end]);

  const seconds = Math.floor((end - now) / 1000);
  if (seconds <= 0) return null;
  return (
    <p role="timer" className="tw:font-medium tw:tabular-nums" style={seconds < 60 ? { color: "#d9534f" } : undefined}>
      {text.replace("{{time}}", `${twoDigits(seconds / 60)}:${twoDigits(seconds % 60)}`)}
    </p>
  );
}
