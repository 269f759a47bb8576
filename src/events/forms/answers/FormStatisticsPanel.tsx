/*
 * Loads the statistics of one form and draws them as a strip of figures, a bar chart of answers by
 * day and a block for each question. The outer panel deals with loading, failure and a form
 * without answers, so the view below it can count on complete data. The view passes the overall
 * total down to the questions, which set their own number of answers against it.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { statisticsQuery, type FormRef, type FormStatistics } from "./submissions";

export function FormStatisticsPanel(form: FormRef) {
  const { t } = useTranslation("eventForms", { keyPrefix: "statistics" });
  const statistics = useQuery(statisticsQuery(form));
  // True when the very first load failed and there is nothing to show. If a later refresh fails,
  // the earlier figures are still there and go on to `LoadState`.
  if (statistics.isLoadingError)
    return (
      <RetryPanel
        title={t("errorTitle")}
        message={t("errorBody")}
        onRetry={statistics.refetch}
        isRetrying={statistics.isFetching}
      />
    );
  return (
    <LoadState
      of={statistics}
      loading={<LoadingPanel title={t("loading")} />}
      isEmpty={({ total }) => total === 0}
      empty={<EmptyState iconName="statistics" title={t("emptyTitle")} description={t("emptyBody")} />}
    >
      {(all) => <FormStatisticsView {...all} />}
    </LoadState>
  );
}

function FormStatisticsView({
  total,
  thisWeek,
  statuses,
  changedByApplicant,
  addedToOpsweave,
  notAdded,
  days,
  questions,
}: FormStatistics) {
  const { t } = useTranslation("eventForms", { keyPrefix: "statistics" });
  const format = useFormat();
  // The keys serve as translation keys and their order is the order on the page. The two Opsweave
  // figures appear together as soon as either is above zero: 0 added and 2 not added shows both, 0
  // and 0 shows neither, as spreading `false` adds nothing.
  const figures = {
    total,
    thisWeek,
    ...statuses,
    changed: changedByApplicant,
    ...(addedToOpsweave + notAdded > 0 && { added: addedToOpsweave, notAdded }),
  };
  const dateOf = (day?: string) => format.day(day, { day: "numeric", month: "short" });
  // Takes the end of the list, so `days` has to come oldest first for these to be the latest. With
  // fewer than 30 entries all are kept, and with none the dates below the chart are asked for with
  // undefined. The axis shows just the day of the month: "2025-03-05" is cut to "05" and becomes
  // 5.
  const recent = days.slice(-30);
  return (
    <>
      <StatStrip
        items={Object.entries(figures).map(([key, value]) => ({ key, label: t(key), value: format.number(value) }))}
      />
      <Card title={t("byDay")}>
        <SeriesChart
          kind="bar"
          height={180}
          barSize={12}
          data={recent}
          xKey="day"
          series={[{ key: "answers", name: t("total") }]}
          formatLabel={(day) => String(Number(day.slice(8)))}
          renderTooltip={({ day, answers }) => t("dayTip", { date: dateOf(day), count: answers })}
          ariaLabel={t("byDayLabel")}
        />
        <div className="tw:flex tw:justify-between tw:text-xs tw:text-ink-soft">
          <span>{dateOf(recent[0]?.day)}</span>
          <span>{dateOf(recent.at(-1)?.day)}</span>
        </div>
      </Card>
      <Card title={t("questions")} contentClassName="tw:flex tw:flex-col tw:divide-y tw:divide-line">
        {questions.map((question) => (
          <QuestionStatistics key={question.name} {...question} total={total} />
        ))}
      </Card>
    </>
  );
}

function QuestionStatistics({
  name,
  label,
  type,
  answered,
  answers,
  numbers,
  total,
}: FormStatistics["questions"][number] & { total: number }) {
  const { t } = useTranslation("eventForms", { keyPrefix: "statistics" });
  const format = useFormat();
  // Null is a figure that does not exist and becomes a dash, unlike zero, which is shown as a
  // number.
  const figure = (value: number | null) => (value === null ? "–" : format.number(value, { maximumFractionDigits: 1 }));
  // Feeds either wording: headings and repeats are told as added sections, other types as answered
  // questions.
  const counts = { count: answered, total };
  return (
    <div className="tw:flex tw:flex-col tw:gap-2 tw:py-3 tw:first:pt-0 tw:last:pb-0">
      <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-x-4">
        <span className="tw:font-medium">{label || name}</span>
        <span className="tw:text-sm tw:text-ink-soft">
          {["heading", "repeat"].includes(type) ? t("addedSection", counts) : t("answered", counts)}
        </span>
      </div>
      {answers.map((answer) => {
        // Answers grouped as "other" share one translated title. The rest use their label, or the
        // bare value when there is none.
        const title = answer.other ? t("other") : answer.label || answer.value;
        // The share is of those who answered this question, not of all submissions: 3 of 8 is 37.5
        // and shows as 38. The lower bound of 1 keeps a question without answers from dividing by
        // zero. Since each share is rounded by itself, they need not add up to 100.
        const percent = Math.round((answer.count / Math.max(1, answered)) * 100);
        // The key includes `other`, so that the group of other answers cannot clash with an option
        // of the same value.
        return (
          <div
            key={`${answer.other}-${answer.value}`}
            className="tw:grid tw:grid-cols-[1fr_1fr_5.5rem] tw:items-center tw:gap-3 tw:text-sm tw:md:grid-cols-[1fr_3fr_6rem]"
          >
            <span className="tw:wrap-anywhere">{title}</span>
            <ProgressBar value={percent} hasDotAtZero={false} ariaLabel={title} />
            <span className="tw:text-right tw:text-ink-soft tw:tabular-nums">{`${format.percent(percent)} · ${figure(answer.count)}`}</span>
          </div>
        );
      })}
      {numbers && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("numbers", {
            average: figure(numbers.average),
            lowest: figure(numbers.lowest),
            highest: figure(numbers.highest),
          })}
        </p>
      )}
    </div>
  );
}
