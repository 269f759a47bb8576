/*
 * Lists an event's applications with views by stage, a filter by kind, sortable scores and ways to
 * act on them. `ListSection` draws the list, and this component supplies its texts, columns and
 * rules. In a live workspace a row opens the drawer, which loads the full application by its id.
 * In the demonstration there is no drawer, and the row's steps change the status through the
 * collection directly. One piece of state decides which of the two extra dialogs is open.
 */
import { useState } from "react";
import { useColumn } from "@/kernel/lists/columns";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { NotedCell } from "@/kit/table/NotedCell";
import { applicationsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { ListSection } from "@/workspace/ListSection";
import { useCollection } from "@/workspace/useCollection";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { useWorkspace } from "@/workspace/useWorkspace";
import { ApplicationDrawer } from "./ApplicationDrawer";
import { applications, isUndecided, titleOf, type Application } from "./applications";
import { ProposalFormModal } from "./ProposalFormModal";
import { ReviewSetupDrawer } from "./ReviewSetupDrawer";

/**
 * Each key is the value of a view and also part of its label key, `views.<key>`, and the views are
 * handed over in this order. Views and statuses differ in name: `declined` holds the status
 * "rejected".
 */
const VIEWS: Record<string, (application: Application) => boolean> = {
  new: ({ status }) => status === "submitted",
  // Takes whatever is undecided apart from "submitted", not just the status "in_review". Leaving
  // "submitted" out keeps an application from standing in both this view and `new`.
  in_review: (application) => isUndecided(application) && application.status !== "submitted",
  accepted: ({ status }) => status === "accepted",
  declined: ({ status }) => status === "rejected",
};

/** The applications by how far they are, each with its scores and the decision. */
export function ApplicationsReview({ isView }: { isView?: boolean }) {
  const { t, format } = useSectionLabels("eventApplications");
  const { eventId, canManage, isLive } = useWorkspace();
  // Used here for the kinds in the filter, for the changes in the demonstration and to know when
  // the data has come.
  const list = useCollection(applications);
  const column = useColumn<Application>();
  // One value for both dialogs, so they can't be open together.
  const [dialog, setDialog] = useState<"setup" | "talk">();
  const close = () => setDialog(undefined);
  const { anchors } = applicationsWalkthrough;
  // Waits for the data, so the tour doesn't start while the list is still loading.
  useWalkthrough(applicationsWalkthrough, { enabled: !!list.data });

  // Serves the title cell, its sorting and the delete message alike, so an untitled application
  // sorts under the label that is shown.
  const nameOf = (application: Application) => titleOf(application) || t("list.untitled");
  const kindOf = ({ kind }: Application) => t(`kind.${kind}`, { defaultValue: kind });
  // The map keeps one entry per kind, in order of first appearance: rows of act, talk, act give
  // the two options act and talk. Kinds that no loaded row has are not offered.
  const kinds = [...new Map(list.rows.map((row) => [row.kind, kindOf(row)]))];
  return (
    <ListSection
      of={applications}
      isView={isView}
      openedAs="application"
      title={t("title")}
      subtitle={t("subtitle")}
      walkthroughId={anchors.header}
      empty={{ iconName: "microphone-2", title: t("empty.title"), hint: t("empty.body") }}
      noMatches={t("empty.filteredTitle")}
      noneInView={t("list.noneInView")}
      viewsParameter="stage"
      viewsWalkthroughId={anchors.views}
      views={Object.entries(VIEWS).map(([value, has]) => ({ value, label: t(`views.${value}`), has }))}
      searched={({ title, abstract, speakerName, speakerCompany }) => [title, abstract, speakerName, speakerCompany]}
      filters={[
        {
          name: "kind",
          label: t("facts.format"),
          any: t("list.anyKind"),
          options: kinds.map(([value, label]) => ({ value, label })),
          // Compares the stored kind, which is also the value of each option; the translated label
          // is only for display.
          valueOf: ({ kind }) => kind,
        },
      ]}
      secondaryActions={[
        isLive && {
          label: t("setup.title"),
          startIcon: "settings",
          walkthroughId: anchors.setup,
          onClick: () => setDialog("setup"),
        },
      ]}
      actions={
        isRolloutFlagOn("cfpSystem") && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setDialog("talk")}>
            {t("addTalk.title")}
          </Button>
        )
      }
      drawer={
        isLive
          ? ({ id }, { onClose }) => (
              <ApplicationDrawer eventId={eventId} applicationId={id} canManage={canManage} onClose={onClose} />
            )
          : undefined
      }
      // The demonstration has nobody who scores, and makes no records.
      stepsOf={
        isLive
          ? undefined
          : (application) =>
              ["in_review", "accepted", "rejected"]
                .filter((status) => status !== application.status)
                .map((status) => ({
                  label: t("actions.moveTo", { status: t(`status.${status}`) }),
                  // Offers the three statuses except the current one: an accepted application can
                  // go to "in_review" or "rejected", a submitted one to all three. No reason is
                  // asked for.
                  onClick: () => void list.change(application, { status }),
                }))
      }
      removal={(application) => ({
        title: t("list.delete"),
        message: t("list.deleteBody", { name: nameOf(application) }),
      })}
      data-walkthrough={anchors.list}
      initialSort={{ key: "createdAt", direction: "desc" }}
      columns={[
        {
          key: "title",
          title: t("list.name"),
          sortable: true,
          width: "minmax(240px, 4fr)",
          value: nameOf,
          // The speaker is noted below only when the application has a title of its own.
          render: (application) => (
            <NotedCell notes={[kindOf(application), application.title && application.speakerName]}>
              <span className="tw:font-medium tw:text-ink">{nameOf(application)}</span>
            </NotedCell>
          ),
        },
        {
          key: "score",
          title: t("list.score"),
          sortable: true,
          // Sorts by the exact average, although the cell rounds it: 3.64 and 3.61 both read 3.6
          // in English and still have a fixed order.
          value: ({ reviews }) => reviews.average,
          // Checks the count, not the average, so a row without reviews shows a dash instead of a
          // number.
          render: ({ reviews: { average, count } }) =>
            count > 0
              ? t("list.averageOf", { count, average: format.number(average, { maximumFractionDigits: 1 }) })
              : "—",
        },
        {
          key: "orin",
          title: t("list.orin"),
          sortable: true,
          // The reading may be missing, which leaves this undefined rather than 0, so an unread
          // application isn't taken for one with the lowest score.
          value: ({ orin }) => orin?.score,
          render: ({ orin }) => format.number(orin?.score),
        },
        column.day("createdAt", t("list.sent"), { isMobileSummary: true }),
      ]}
    >
      {dialog === "setup" && <ReviewSetupDrawer eventId={eventId} onClose={close} />}
      {dialog === "talk" && <ProposalFormModal onClose={close} />}
    </ListSection>
  );
}
