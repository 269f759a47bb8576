/*
 * Shows what the written answers of one survey have in common, and offers those who may manage
 * surveys the buttons that act on it. The survey and its results come in as props, so nothing is
 * fetched here. Both buttons pass their work to `useFeedbackMutations`, whose pending flags drive
 * the loading states. While `updating` is set, the text for an empty list and the label of the
 * second button switch together to the reading message.
 */
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Callout } from "@/kit/status/Callout";
import { feedbackWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import type { FeedbackResultsSummary, FeedbackSurvey, FeedbackTheme } from "./feedback";
import { useFeedbackLabels } from "./useFeedbackLabels";
import { useFeedbackMutations } from "./useFeedbackMutations";

interface FeedbackThemesProps {
  eventId: string;
  /**
   * Needed whole, as "read-again" sends the survey's id for the address and its version as
   * `expected_version`.
   */
  survey: FeedbackSurvey;
  results: FeedbackResultsSummary;
  canManage: boolean;
}

/** What Orin has found in the written answers, and the way to take it into the next event. */
export function FeedbackThemes({ eventId, survey, results, canManage }: FeedbackThemesProps) {
  const { t } = useFeedbackLabels();
  // Neither write asks first here: `take` confirms only "close", and `addNextTime` has no
  // `confirm`. That is why no `dialog` is rendered in this component.
  const { take, addNextTime } = useFeedbackMutations(eventId);
  const { themes, nextTime, updating, responses } = results;
  // Zero responses hide the buttons as well as the list, so the empty text is only seen where
  // somebody has answered.
  if (!responses) return null;
  return (
    <div className="tw:flex tw:flex-col tw:items-start tw:gap-4" data-walkthrough={feedbackWalkthrough.anchors.themes}>
      <FeedbackThemeList
        title={t("themes.title")}
        themes={themes}
        emptyText={t(updating ? "themes.reading" : "themes.none")}
      />
      {canManage && nextTime && (
        <Callout iconName="sparkle">
          <span>{t("themes.nextTime")}</span>
          <Button
            size="sm"
            variant="tertiary"
            data-confirms
            className="tw:h-auto tw:min-h-8 tw:py-1 tw:*:whitespace-normal"
            isLoading={addNextTime.isPending}
            onClick={() => addNextTime.start(nextTime)}
          >
            {t("themes.addToPlan")}
          </Button>
        </Callout>
      )}
      {canManage && (
        <Button
          size="sm"
          variant="tertiary"
          disabled={updating}
          isLoading={take.isPending}
          onClick={() => take.start({ survey, step: "read-again" })}
        >
          {t(updating ? "themes.reading" : "themes.readAgain")}
        </Button>
      )}
    </div>
  );
}

interface FeedbackThemeListProps {
  title: string;
  themes: FeedbackTheme[];
  emptyText: string;
}

/**
 * Themes are keyed by title and quotes by their wording, so each has to be unique among its
 * siblings. With no themes the `ul` stays in the markup but is hidden by its `empty:hidden` class,
 * and the paragraph with `emptyText` takes its place.
 */
function FeedbackThemeList({ title, themes, emptyText }: FeedbackThemeListProps) {
  const { t } = useFeedbackLabels();
  return (
    <section aria-label={title} className="tw:flex tw:w-full tw:flex-col tw:gap-3">
      <h3 className="tw:text-sm tw:font-semibold">{title}</h3>
      {themes.length === 0 && <p>{emptyText}</p>}
      <ul className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(100%,280px),1fr))] tw:gap-x-8 tw:gap-y-5 tw:empty:hidden">
        {themes.map((theme) => (
          <li key={theme.title}>
            <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:font-medium">
              {theme.title}
              <Badge size="small" text={t("themes.people", { count: theme.count })} />
            </p>
            {theme.quotes.map((quote) => (
              <blockquote
                key={quote}
                className="tw:mt-2 tw:border-l-2 tw:border-line-strong tw:pl-3 tw:text-sm tw:text-ink-soft tw:wrap-anywhere"
              >
                {quote}
              </blockquote>
            ))}
          </li>
        ))}
      </ul>
    </section>
  );
}
