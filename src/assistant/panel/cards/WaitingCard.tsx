/*
 * Draws the bordered frame shared by the cards that hold up a run until the user answers, and the
 * row their buttons sit in. The status picks the badge and the border from one table, and the
 * caller's children go between the note and the answer. When a card stops being pending, its frame
 * takes the keyboard focus if nothing else holds it.
 */
import { useEffect, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";

/**
 * Each status gives a badge variant and the frame's classes, in that order. The keys also end the
 * translation key of the usual banner, so a new status needs a text there too.
 */
const LOOKS = {
  pending: ["pending", "tw:border-accent-line tw:shadow-floating"],
  answered: ["success", "tw:border-positive-line tw:bg-positive-soft/40"],
  cancelled: ["silver", "tw:border-line"],
} as const;

interface WaitingCardProps {
  status: keyof typeof LOOKS;
  /** In place of the status's usual words. */
  banner?: string;
  title: string;
  note?: string;
  /** What the user answered. */
  answer?: string | null;
  children?: ReactNode;
}

/** The frame of everything for which a run stops and waits. */
export function WaitingCard({ status, banner, title, note, answer, children }: WaitingCardProps) {
  const { t } = useTranslation("agent");
  const [variant, frame] = LOOKS[status];
  const card = useRef<HTMLFieldSetElement>(null);
  const isPending = status === "pending";
  // The cleanup runs once the status is no longer pending and the answer buttons have left the
  // page. Focus moves only if it fell back to the body, so a user typing elsewhere isn't
  // interrupted.
  useEffect(() => {
    if (!isPending) return undefined;
    const shown = card.current;
    // The button that answered it is gone, and the keyboard would be nowhere.
    return () => void (document.activeElement === document.body && shown?.focus());
  }, [isPending]);
  return (
    <fieldset
      ref={card}
      tabIndex={-1}
      aria-label={title}
      className={cn(
        "tw:flex tw:min-w-0 tw:flex-col tw:gap-2 tw:rounded-card tw:border tw:p-3 tw:outline-none tw:wrap-anywhere",
        frame,
      )}
    >
      <Badge
        size="small"
        variant={variant}
        text={banner ?? t(`log.userInput.banner.${status}`)}
        className="tw:self-start"
      />
      <p className="tw:font-medium">{title}</p>
      {note && <p className="tw:-mt-1 tw:text-sm tw:text-ink-soft">{note}</p>}
      {children}
      {answer && (
        <p className="tw:whitespace-pre-wrap tw:italic">
          <q>{answer}</q>
        </p>
      )}
    </fieldset>
  );
}

export const CardActions = ({ children }: { children: ReactNode }) => (
  <div className="tw:grid tw:auto-cols-fr tw:grid-flow-col tw:gap-2">{children}</div>
);
