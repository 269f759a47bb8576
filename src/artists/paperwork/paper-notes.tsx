/*
 * Short pieces of text about one paper: its origin, the state of its reading, the version it
 * replaces and its history. Each works from the paper alone, and all but the origin line draw
 * nothing when there is nothing to tell. Only the reading notice can start something, a new
 * reading after a failed one.
 */
import { Button } from "@/kit/actions/Button";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Callout } from "@/kit/status/Callout";
import { comma, noted } from "@/kit/values/sentences";
import type { PaperworkPaper } from "./papers";
import { usePaperworkActions } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

interface PaperProps {
  paper: PaperworkPaper;
}

/** Where a file comes from. */
export function PaperSourceLine({ paper }: PaperProps) {
  const { t, date: write } = usePaperworkLabels();
  // Name and address are both shown when they differ; if they are equal, or one is empty, a single
  // one is enough.
  const { source, revisionNo, senderName, senderEmail } = paper;
  // Anybody can send an invoice under an agent's name.
  const name =
    senderName && senderEmail && senderName !== senderEmail
      ? noted(senderName, senderEmail)
      : senderName || senderEmail;
  const date = write(paper.receivedAt);
  // Any source but "email" counts as added by hand, an empty one too. An email without a sender
  // gets the wording that leaves the name out.
  const from =
    (source !== "email" && t("paperwork.addedByHand", { date })) ||
    (name ? t("paperwork.drawer.fromEmailBy", { name, date }) : t("paperwork.fromEmail", { date }));
  // A first revision gives false, which the filter below drops together with its separator.
  const version = revisionNo > 1 && t("paperwork.version", { number: revisionNo });
  return <p className="tw:wrap-anywhere">{[from, version].filter(Boolean).join(" · ")}</p>;
}

/**
 * Nothing is shown once the facts are read, and only "failed" brings the warning with its retry
 * button. Any other state, such as "waiting", counts as reading in progress.
 */
export function PaperReadingNotice({ eventId, paper, canEdit }: PaperProps & { eventId: string; canEdit: boolean }) {
  const { t } = usePaperworkLabels();
  const { readAgain } = usePaperworkActions(eventId);
  const { id: paperId, version, factsState } = paper;
  if (factsState === "read") return null;
  if (factsState !== "failed") return <Callout iconName="sparkle">{t("paperwork.drawer.reading")}</Callout>;
  return (
    <Callout iconName="warning">
      {t("paperwork.drawer.readFailed")}
      {canEdit && (
        <Button
          size="sm"
          variant="tertiary"
          isLoading={readAgain.isPending}
          onClick={() => readAgain.start({ paperId, version })}
        >
          {t("paperwork.drawer.readAgain")}
        </Button>
      )}
    </Callout>
  );
}

/** Which file this one replaces, and what changed. */
export function PaperNewerVersionNotice({ paper: { previous } }: PaperProps) {
  const { t } = usePaperworkLabels();
  if (!previous) return null;
  const { filename: name, changed } = previous;
  // A dot would part the levels of a translation key, so "deposit.amount" is looked up as
  // "deposit_amount". A field without a text shows its raw name, and an empty list gives "", which
  // selects the plain sentence below.
  const what = changed
    .map((each) => t(`paperwork.changed.${each.replace(".", "_")}`, { defaultValue: each }))
    .join(comma());
  return (
    <Callout>
      {what ? t("paperwork.drawer.newerVersionChanged", { name, what }) : t("paperwork.drawer.newerVersion", { name })}
    </Callout>
  );
}

export function PaperHistoryList({ paper: { history } }: PaperProps) {
  const { t, when } = usePaperworkLabels();
  if (!history.length) return null;
  return (
    <CollapsibleSection title={t("paperwork.drawer.history")} defaultOpen={false}>
      <ol className="tw:flex tw:flex-col tw:gap-1">
        {history.map(({ id, createdAt, kind, fromStatus, toStatus, actorKind }) => {
          // A reading is named first, whatever its statuses are. Otherwise an equal status on both
          // sides means that only details changed, and a different one is named by the status it
          // led to.
          const what =
            (kind === "read" && t("paperwork.history.read")) ||
            (fromStatus === toStatus ? t("paperwork.history.details") : t(`paperwork.history.to.${toStatus}`));
          // Only Orin is named; entries by other actors show just the time and the change.
          const who = actorKind === "orin" && t("paperwork.history.byOrin");
          return <li key={id}>{[when(createdAt), what, who].filter(Boolean).join(" · ")}</li>;
        })}
      </ol>
    </CollapsibleSection>
  );
}
