/*
 * Draws the result of one survey question under a heading with the number of answers. The
 * question's type decides the body: bars for stars and choices, a sentence for nps and for
 * comments, a list of averages where several items were rated. Both kinds of bars go through one
 * helper, which turns counts into percentages. The list of items is a component of its own because
 * it remembers whether it is unfolded.
 */
import { useId, useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { ProgressRow } from "@/kit/status/ProgressRow";
import type { QuestionResult } from "./feedback";
import { useFeedbackLabels } from "./useFeedbackLabels";

interface FeedbackQuestionResultProps {
  question: QuestionResult;
  label: string;
  /**
   * Passed in by the parent, which made it with the event's name; the labels hook is called here
   * without that name.
   */
  optionLabel: (question: QuestionResult, option: QuestionResult["options"][number]) => string;
}

/** What people answered to one question. */
export function FeedbackQuestionResult({ question, label, optionLabel }: FeedbackQuestionResultProps) {
  const { t, format, score } = useFeedbackLabels();
  // Ties the section to its heading for screen readers. It is generated because several questions
  // stand on one page and ids must not repeat.
  const titleId = useId();
  const { type, count, average, distribution, nps, options, items } = question;

  // Percentages are of the rows' own sum, not of the question's count. Rows with 3 and 1 give 75
  // and 25. When the sum is 0 the percentage is set to 0, as dividing would give NaN.
  function shares(rows: { key: string; label: string; count: number }[]) {
    const total = rows.reduce((sum, row) => sum + row.count, 0);
    return (
      <div className="tw:flex tw:max-w-xl tw:flex-col tw:gap-3">
        {rows.map((row) => (
          <ProgressRow
            key={row.key}
            label={row.label}
            count={format.number(row.count)}
            hasDotAtZero={false}
            percent={total ? (100 * row.count) / total : 0}
          />
        ))}
      </div>
    );
  }

  function answers() {
    switch (type) {
      case "rating": {
        // The distribution starts at one star, so five stars are read from index 4 and one star
        // from index 0. Listing 5 first puts the best rating on top. A place missing from the
        // array counts as 0.
        const stars = [5, 4, 3, 2, 1].map((each) => ({
          key: String(each),
          label: t("results.stars", { count: each }),
          count: distribution[each - 1] ?? 0,
        }));
        // An empty distribution draws nothing, where the five rows would otherwise all stand at 0.
        return distribution.length > 0 && shares(stars);
      }
      case "nps":
        return nps && <p>{t("results.npsSplit", { ...nps })}</p>;
      case "choice":
        // The label is set after the spread so that it replaces the option's own, which may need
        // the standard wording.
        return shares(options.map((option) => ({ ...option, label: optionLabel(question, option) })));
      case "rating_each":
        return <ItemRatings items={items} />;
      default:
        return <p>{t("results.comments", { count })}</p>;
    }
  }

  return (
    <section aria-labelledby={titleId} className="tw:flex tw:flex-col tw:gap-3">
      <SectionHeader level={3} titleId={titleId} title={label} subtitle={t("results.answered", { count })}>
        {type === "rating" && average !== null && (
          <Badge variant="success" text={t("results.average", { average: score(average) })} />
        )}
      </SectionHeader>
      {answers()}
    </section>
  );
}

/** As many as show at first: a festival has sixty artists. */
const FEW_ITEMS = 12;

function ItemRatings({ items }: Pick<QuestionResult, "items">) {
  const { t, score } = useFeedbackLabels();
  const [showsAll, setShowsAll] = useState(false);
  // Exactly 12 items are shown whole and without a button; with 13, the last one waits behind it.
  const isLong = items.length > FEW_ITEMS;
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(100%,250px),1fr))] tw:gap-x-8 tw:gap-y-1.5">
        {(isLong && !showsAll ? items.slice(0, FEW_ITEMS) : items).map((item) => (
          <li key={item.key} className="tw:flex tw:items-baseline tw:justify-between tw:gap-3">
            <span className="tw:min-w-0 tw:wrap-anywhere">{item.label}</span>
            <span className="tw:shrink-0 tw:text-sm tw:text-ink-soft tw:tabular-nums">
              {item.average === null
                ? t("results.noRatings")
                : t("results.itemAverage", { average: score(item.average), count: item.count })}
            </span>
          </li>
        ))}
      </ul>
      {isLong && (
        <Button size="sm" variant="tertiary" fitContent onClick={() => setShowsAll(!showsAll)}>
          {t(showsAll ? "common:showLess" : "common:showAll")}
        </Button>
      )}
    </div>
  );
}
