/*
 * Lists the event's risks with search, filters, views and sorting, and opens the form, the drawer
 * and the drafting dialog from there. `ListSection` does the work of the list, and this code tells
 * it how to read and draw a risk. The score and its band are derived from the ratings by the same
 * functions for the column, the filter and the badge, so they agree.
 */
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NotedCell } from "@/kit/table/NotedCell";
import { taskDueState } from "@/workspace/days";
import { ListSection } from "@/workspace/ListSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { DraftRisksDialog } from "./DraftRisksDialog";
import { RiskDrawer } from "./RiskDrawer";
import { RiskForm } from "./RiskForm";
import { bandOf, RISK_BANDS, risks, scoreOf, type Risk } from "./risks";
import { RiskScore } from "./RiskScore";
import { useRiskSteps } from "./useRiskSteps";

/**
 * A closed risk is passed on as done, the way a finished task would be, with the review date
 * standing in for the due date.
 */
const needsReview = ({ reviewDate, status }: Risk) =>
  taskDueState({ dueDate: reviewDate, done: status === "closed" }).state === "overdue";

export function RisksSection() {
  const { t, categories, categoryLabel } = useStaffingLabels();
  // Decides both whether the drafting button is offered and whether the drawer has its footer.
  const mayEdit = useWorkspace().canManage;
  const stepsOf = useRiskSteps();
  const column = useColumn<Risk>();
  // The dialog is mounted only while this is true, so its suggestions and ticks are gone once it
  // closes and each opening starts afresh.
  const [isDrafting, setDrafting] = useState(false);
  // The "active" view leaves out closed risks only, so an accepted one stays in it. Sorting starts
  // with the highest score, which puts the worst risks on top.
  return (
    <ListSection
      of={risks}
      title={t("risks.title")}
      subtitle={t("risks.subtitle")}
      empty={{ iconName: "warning", title: t("risks.emptyTitle"), hint: t("risks.emptyBody") }}
      add={t("risks.add")}
      secondaryActions={[
        mayEdit && { label: t("risks.askOrin"), startIcon: "sparkle", onClick: () => setDrafting(true) },
      ]}
      form={(risk, { onClose }) => <RiskForm risk={risk} onClose={onClose} />}
      drawer={(risk, does) => <RiskDrawer risk={risk} mayEdit={mayEdit} {...does} />}
      stepsOf={stepsOf}
      views={[
        { value: "active", label: t("risks.views.active"), has: ({ status }) => status !== "closed" },
        { value: "all", label: t("risks.views.all") },
      ]}
      searched={({ title, description, ownerName }) => [title, description, ownerName]}
      filters={[
        {
          name: "category",
          label: t("risks.form.category"),
          any: t("risks.allCategories"),
          options: categories,
          valueOf: ({ category }) => category,
        },
        {
          name: "band",
          label: t("risks.form.score"),
          any: t("risks.allScores"),
          options: RISK_BANDS.map((value) => ({ value, label: t(`riskBands.${value}`) })),
          valueOf: bandOf,
        },
      ]}
      noMatches={t("risks.noMatches")}
      noneInView={t("risks.noneOpen")}
      initialSort={{ key: "score", direction: "desc" }}
      columns={[
        {
          key: "title",
          title: t("risks.columns.risk"),
          sortable: true,
          width: "minmax(240px, 4fr)",
          // Either note may come out empty or false, for a risk without a category or one that the
          // assistant didn't suggest.
          render: ({ title, category, source }) => (
            <NotedCell notes={[category && categoryLabel(category), source === "orin" && t("risks.fromOrin")]}>
              <span className="tw:font-medium tw:text-ink">{title}</span>
            </NotedCell>
          ),
        },
        {
          key: "score",
          title: t("risks.columns.score"),
          sortable: true,
          isMobileSummary: true,
          value: scoreOf,
          // Only draws the cell. The column's `value` gives the plain number, so that 6 sorts
          // below 15 and not by the text on the badge.
          render: (risk) => <RiskScore risk={risk} />,
        },
        {
          key: "ownerName",
          title: t("risks.columns.owner"),
          sortable: true,
          width: "minmax(130px, 1.5fr)",
          render: ({ ownerName }) => ownerName || t("risks.noOwner"),
        },
        column.venueDay("reviewDate", t("risks.columns.review"), {
          // Drawn by a component of its own, which adds a note under the date when the review is
          // overdue.
          render: (risk) => <ReviewDay risk={risk} />,
        }),
        {
          key: "status",
          title: t("risks.columns.status"),
          sortable: true,
          render: ({ status }) => (
            <StatusBadge status={status} texts="eventStaffing:riskStatuses" exceptions={{ accepted: "orin" }} />
          ),
        },
      ]}
    >
      {isDrafting && <DraftRisksDialog onClose={() => setDrafting(false)} />}
    </ListSection>
  );
}

function ReviewDay({ risk }: { risk: Risk }) {
  const { t, format } = useStaffingLabels();
  return <NotedCell notes={needsReview(risk) && t("risks.reviewDue")}>{format.venueDay(risk.reviewDate)}</NotedCell>;
}
