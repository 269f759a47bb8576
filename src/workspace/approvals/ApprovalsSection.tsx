/*
 * Lays out the approvals section as tabs: the requests that concern this user, all requests, and
 * the rules for those who can manage the event. Both request tabs filter and sort the same `list`.
 * They share one `deciding` with the details drawer, so a request whose decision is being sent is
 * busy in all three. The drawer opens when a row is found for the id that `useOpenRecord` holds.
 */
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useOpenRow } from "@/kernel/lists/useStaying";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { approvalsWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "../useCollection";
import { useWorkspace } from "../useWorkspace";
import { ApprovalDetails } from "./ApprovalDetails";
import { approvals, type Approval } from "./approvals";
import { RequestList } from "./RequestList";
import { RulesView } from "./RulesView";
import { useApprovalLabels } from "./useApprovalLabels";
import { useDeciding } from "./useDeciding";

/** What waits comes first, and of that the urgent, then what has waited longest; what is decided follows, the newest first. */
function compare(one: Approval, other: Approval): number {
  // Gives 0 for waiting and urgent, 1 for otherwise waiting and 2 for decided, where `urgent` no
  // longer counts.
  const rank = ({ status, urgent }: Approval) => (status === "pending" ? (urgent ? 0 : 1) : 2);
  // Compares text, which matches the order in time only while the dates share one ISO format and
  // offset.
  const byAge = one.requestedAt.localeCompare(other.requestedAt);
  // Age counts only between equal ranks, so looking at the rank of `one` is enough. Requests of 1
  // and 3 May come in that order while they wait, and the other way round once decided. The date
  // is that of the request, not of the decision.
  return rank(one) - rank(other) || (rank(one) === 2 ? -byAge : byAge);
}

/**
 * A request that this user can decide comes before one that they can only override, even if the
 * latter is urgent: 0 - 1 gives -1.
 */
const ownFirst = (one: Approval, other: Approval) =>
  Number(other.canDecide) - Number(one.canDecide) || compare(one, other);

/** What the event's rules keep back until the people whom they name have agreed. */
export function ApprovalsSection() {
  const { t } = useApprovalLabels();
  const { canManage } = useWorkspace();
  const list = useCollection(approvals);
  const deciding = useDeciding();
  const { id: openedId, open, close } = useOpenRecord("request");
  // Looked up among all rows and not those of a tab, so the drawer can stay open when a decision
  // takes its request out of "yours".
  const opened = useOpenRow(list.rows, openedId);
  useWalkthrough(approvalsWalkthrough);

  // The name also selects the texts, such as `views.yours` and `empty.yoursTitle`, so a new view
  // needs its own under these keys. `isEmpty` and the list use the same `has`, which brings up the
  // empty state even when only other views have rows.
  const view = (name: "yours" | "all", has: (approval: Approval) => boolean, order: typeof compare) => ({
    value: name,
    label: t(`views.${name}`),
    content: (
      <LoadState
        of={list}
        isEmpty={(rows) => !rows.some(has)}
        empty={
          <EmptyState iconName="tick-circle" title={t(`empty.${name}Title`)} description={t(`empty.${name}Body`)} />
        }
      >
        {(rows) => (
          <RequestList
            label={t(`views.${name}`)}
            requests={rows.filter(has).toSorted(order)}
            deciding={deciding}
            onOpen={({ id }) => open(id)}
          />
        )}
      </LoadState>
    ),
  });

  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      walkthroughId={approvalsWalkthrough.anchors.header}
      tabsParameter="view"
      tabsWalkthroughId={approvalsWalkthrough.anchors.views}
      tabs={[
        // Whoever is asked may never answer.
        view(
          "yours",
          ({ canDecide, canOverride, urgent, status }) => canDecide || (canOverride && urgent && status === "pending"),
          ownFirst,
        ),
        view("all", () => true, compare),
        canManage && {
          value: "rules",
          label: t("views.rules"),
          walkthroughId: approvalsWalkthrough.anchors.rules,
          content: <RulesView />,
        },
      ]}
    >
      {opened && <ApprovalDetails approval={opened} deciding={deciding} onClose={close} />}
      {deciding.dialog}
    </DashboardSectionShell>
  );
}
