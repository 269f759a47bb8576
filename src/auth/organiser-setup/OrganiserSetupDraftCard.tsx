/*
 * Shows the event draft that belongs to an organiser's set-up, in one of two states: still to be
 * moved, or already an event. Which one it is comes from canMoveDraft, and it decides the icon,
 * the sentence and whether a button can appear. The page owns the draft and the move; this card
 * only displays them.
 */
import { useTranslation } from "react-i18next";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { canMoveDraft, type SetupDraft } from "./organiser-setup";

interface OrganiserSetupDraftCardProps {
  draft: SetupDraft | null | undefined;
  busy: boolean;
  /** Missing while nobody is signed in whom the draft could be moved to. */
  move?: () => void;
}

function startOf({ startDate, startTime }: SetupDraft, format: Format): string {
  if (!startDate) return "";
  // Date "2030-05-01" with time "19:30" is formatted as "2030-05-01T19:30". Without a time the
  // date goes alone and the hour options are left out, so no hour appears that nobody entered.
  return format.venueTime(startTime ? `${startDate}T${startTime}` : startDate, {
    year: "numeric",
    month: "long",
    day: "numeric",
    ...(startTime && { hour: "numeric", minute: "2-digit" }),
    fallback: "",
  });
}

export function OrganiserSetupDraftCard({ draft, busy, move }: OrganiserSetupDraftCardProps) {
  const { t } = useTranslation("auth");
  const format = useFormat();
  const canMove = !!draft && canMoveDraft(draft);
  // A draft that can't be moved and has no event id has nothing to tell, so the card stays away.
  if (!draft || !(canMove || draft.eventId)) return null;
  // Blank parts drop out: no venue and the city "Oslo" give "Oslo", without a comma. A line left
  // wholly blank is filtered out below.
  const lines = [startOf(draft, format), [draft.venueName, draft.city].filter(Boolean).join(", ")];
  return (
    <section className="tw:flex tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-4">
      <Icon
        name={canMove ? "calendar-2" : "tick-circle"}
        size={20}
        className={canMove ? "tw:text-accent" : "tw:text-positive"}
      />
      <div className="tw:min-w-0 tw:wrap-anywhere">
        <p aria-live="polite" className="tw:mb-2 tw:text-ink-soft">
          {t(canMove ? "organiserSetup.eventIntro" : "organiserSetup.draftAdded")}
        </p>
        <strong className="tw:text-lg tw:font-semibold">{draft.displayName}</strong>
        {lines.filter(Boolean).map((line) => (
          <p key={line}>{line}</p>
        ))}
        {canMove && move && (
          <Button variant="tertiary" className="tw:mt-3 tw:max-w-full" disabled={busy} onClick={move}>
            {t("organiserSetup.moveEvent")}
          </Button>
        )}
      </div>
    </section>
  );
}
