/*
 * Draws one possible match as a card: the reasons, the two records side by side and, for those who
 * may manage, the buttons to confirm or dismiss it. It keeps no state of its own. The decision
 * leaves through the callbacks, and `isSaving` comes back in while it is written.
 */
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { comma } from "@/kit/values/sentences";
import { useLostPropertyLabels } from "./useLostPropertyLabels";
import type { LostPropertyMatch } from "./lost-property";

interface LostPropertyMatchCardProps {
  match: LostPropertyMatch;
  mayManage: boolean;
  /**
   * Affects both buttons, whichever was pressed: confirming shows as loading and dismissing is
   * disabled.
   */
  isSaving: boolean;
  onConfirm: () => void;
  onDismiss: () => void;
}

/** Something that was handed in beside what somebody misses, and why they may belong together. */
export function LostPropertyMatchCard(props: LostPropertyMatchCardProps) {
  const { match, mayManage, isSaving, onConfirm, onDismiss } = props;
  const { t, dateTimeLabel, categoryLabel } = useLostPropertyLabels();
  const { inSentence } = useFormat();
  const { found, report, reasons } = match;
  // `samePlace` is itself the text that is shown, whereas `sameCategory` is only tested and the
  // wording is taken from the found item's category.
  const { sharedWords, sameCategory, samePlace } = reasons;
  // Reasons that do not apply are falsy and are filtered out before joining. Shared words are
  // joined by `comma()` and whole reasons by a semicolon, so the shared words "black" and
  // "umbrella" together with the same category make two parts, not three.
  const why = [
    sharedWords.length > 0 && t("matches.reasons.words", { words: sharedWords.join(comma()) }),
    sameCategory && t("matches.reasons.category", { category: inSentence(categoryLabel(found.category ?? "")) }),
    samePlace && t("matches.reasons.place", { place: samePlace }),
  ];
  return (
    <Card contentClassName="tw:flex tw:flex-col tw:gap-4">
      <p>{t("matches.why", { reasons: why.filter(Boolean).join("; ") })}</p>
      <div className="tw:grid tw:gap-4 tw:sm:grid-cols-2">
        <div className="tw:flex tw:min-w-0 tw:gap-3">
          {found.photoUrl && (
            <img
              src={found.photoUrl}
              alt={t("lostProperty.photoAlt", { reference: found.reference })}
              className="tw:size-16 tw:shrink-0 tw:rounded-control tw:object-cover"
            />
          )}
          <Side
            title={t("matches.handedIn", { reference: found.reference })}
            description={found.description}
            facts={[found.foundWhere, dateTimeLabel(found.foundAt)]}
          />
        </div>
        <Side
          title={t("matches.reported", { reference: report.reference })}
          description={report.description}
          facts={[report.lostWhere, report.lostWhen]}
        />
      </div>
      {mayManage && (
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" variant="tertiary" data-confirms isLoading={isSaving} onClick={onConfirm}>
            {t("matches.confirm")}
          </Button>
          <Button size="sm" variant="tertiary" data-confirms disabled={isSaving} onClick={onDismiss}>
            {t("matches.dismiss")}
          </Button>
        </div>
      )}
    </Card>
  );
}

/**
 * Empty facts are dropped before joining, so a report without a place but with "Friday" reads
 * "Friday", with no stray dot in front. It can stand below the card that uses it because it is
 * first read when a card renders.
 */
const Side = ({ title, description, facts }: { title: string; description: string; facts: string[] }) => (
  <div className="tw:min-w-0 tw:wrap-anywhere">
    <div className="tw:text-sm tw:text-ink-soft">{title}</div>
    <div className="tw:font-medium">{description}</div>
    <div className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</div>
  </div>
);
