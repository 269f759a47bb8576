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

function startOf({ start_date, start_time }: SetupDraft, format: Format): string {
  if (!start_date) return "";
  return format.venueTime(start_time ? `${start_date}T${start_time}` : start_date, {
    year: "numeric",
    month: "long",
    day: "numeric",
    ...(start_time && { hour: "numeric", minute: "2-digit" }),
    fallback: "",
  });
}

export function OrganiserSetupDraftCard({ draft, busy, move }: OrganiserSetupDraftCardProps) {
  const { t } = useTranslation("auth");
  const format = useFormat();
  const canMove = !!draft && canMoveDraft(draft);
  if (!draft || !(canMove || draft.event_id)) return null;
  const lines = [startOf(draft, format), [draft.venue_name, draft.city].filter(Boolean).join(", ")];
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
        <strong className="tw:text-lg tw:font-semibold">{draft.display_name}</strong>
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
