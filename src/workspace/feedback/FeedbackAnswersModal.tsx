/*
 * Shows the answer sheets of one survey in a dialog, person by person. The chosen tab is the only
 * state held here: it goes into the query, and the rows that come back pass through LoadState into
 * the list. ShowMoreButton is given the same paged result as the list, so what it fetches appears
 * in the rows above it.
 */
import { useState } from "react";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { answersQuery, type FeedbackSurvey } from "./feedback";
import { useFeedbackLabels } from "./useFeedbackLabels";

/**
 * These values name the tabs, complete the translation keys (answers.detractors) and go into the
 * query as the filter. A new one therefore needs a text under "answers" and a query that
 * understands it.
 */
const FILTERS = ["all", "detractors", "promoters"] as const;

interface FeedbackAnswersModalProps {
  eventId: string;
  survey: FeedbackSurvey;
  onClose: () => void;
}

/** What each person answered. */
export function FeedbackAnswersModal({ eventId, survey, onClose }: FeedbackAnswersModalProps) {
  const { t, dateTimeLabel } = useFeedbackLabels();
  // The type comes from FILTERS, so a value outside that list doesn't compile.
  const [filter, setFilter] = useState<(typeof FILTERS)[number]>("all");
  // The filter is part of the request and isn't applied to rows already loaded. Filtering here
  // instead would leave out matching people on pages that haven't been fetched yet.
  const answers = useShowMore(answersQuery(eventId, survey.id, filter));
  // A row without a person is headed as anonymous. With a person, an empty first name gives way to
  // the email, so the heading never has a gap where the name belongs.
  return (
    <BaseModal isOpen size="lg" title={t("answers.title")} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <TabsGroup
          aria-label={t("answers.filter")}
          tabs={FILTERS.map((value) => ({ value, label: t(`answers.${value}`) }))}
          selectedValue={filter}
          onChange={setFilter}
        />
        <LoadState
          of={answers}
          failedTitle={t("states.errorTitle")}
          empty={
            <EmptyState iconName="statistics" title={t("answers.noneTitle")} description={t("answers.noneBody")} />
          }
        >
          {(rows) => (
            <ol className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
              {rows.map(({ id, person, edited, answeredAt, answers: given }) => (
                <li key={id} className="tw:flex tw:flex-col tw:gap-2 tw:py-4">
                  <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
                    <span className="tw:font-medium tw:wrap-anywhere">
                      {person
                        ? t("answers.named", { name: person.firstName || person.email, email: person.email })
                        : t("answers.anonymous")}
                    </span>
                    {edited && <Badge size="small" text={t("answers.changed")} />}
                    <span className="tw:text-sm tw:text-ink-soft">{dateTimeLabel(answeredAt)}</span>
                  </div>
                  <dl className="tw:flex tw:flex-col tw:gap-2">
                    {given.map(({ key, question, text }) => (
                      <div key={key}>
                        <dt className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">{question}</dt>
                        <dd className="tw:wrap-anywhere tw:whitespace-pre-line">{text}</dd>
                      </div>
                    ))}
                  </dl>
                </li>
              ))}
            </ol>
          )}
        </LoadState>
        <ShowMoreButton of={answers} label={t("answers.more")} />
      </div>
    </BaseModal>
  );
}
