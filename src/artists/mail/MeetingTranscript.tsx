/*
 * Lists the lines of a transcript by the second at which they start, each with its speaker and a
 * clock time, in a box that scrolls by itself.
 */
import { useTranslation } from "react-i18next";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import type { EmMeeting } from "@/workspace/conversations";

/** "21:05", or "1:04:30" after an hour. */
export function clockFrom(seconds: number): string {
  // 3870 seconds give 1 hour, 64 % 60 = 4 minutes and 3870 % 60 = 30 seconds. Fractions are cut
  // off and not rounded, so 6.9 still reads as 6.
  const [hours, minutes, rest] = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60];
  const two = (figure: number) => String(figure).padStart(2, "0");
  // Minutes are padded only behind an hour: 6 seconds read "0:06", 3870 read "1:04:30".
  return hours ? `${hours}:${two(minutes)}:${two(rest)}` : `${minutes}:${two(rest)}`;
}

/** Who said what, in its order. */
export function MeetingTranscript({ lines }: { lines: EmMeeting["transcript"] }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "meetings" });
  // Comes after the hook, because React needs the same hooks on every render, with or without
  // lines.
  if (!lines.length) return null;
  return (
    <SurfaceCard
      as="section"
      aria-label={t("transcript")}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
      tabIndex={0}
      className="tw:max-h-[640px] tw:overflow-y-auto tw:pt-0 tw:md:pt-0"
    >
      <SectionHeader icon="microphone-2" title={t("transcript")} className="tw:sticky tw:top-0 tw:bg-surface tw:py-4" />
      <ol className="tw:flex tw:flex-col tw:gap-3">
        {lines
          .toSorted((one, other) => one.startSeconds - other.startSeconds)
          .map(({ id, speaker, startSeconds, text }) => (
            <li key={id}>
              <span className="tw:text-sm tw:text-ink-soft tw:tabular-nums">
                <b className="tw:font-medium tw:text-ink">{speaker}</b> {clockFrom(startSeconds)}
              </span>
              <div>{text}</div>
            </li>
          ))}
      </ol>
    </SurfaceCard>
  );
}
