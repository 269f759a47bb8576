/*
 * Reads the event's sessions once and hands them to whichever tab is selected, so the panes share
 * one list. Which tabs are on offer depends on the viewer's rights and on whether attendance is
 * counted. Loading, failure and unavailability are settled before a pane is rendered, so a pane
 * always receives an array. The button for adding a session sits in the shell's actions, outside
 * that check, and doesn't wait for the list.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";
import type { Loadable } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { sessionsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { AttendancePane } from "./AttendancePane";
import { HoldersPane } from "./HoldersPane";
import { SessionEditor } from "./SessionEditor";
import { sessions as sessionList, type SessionRecord } from "../sessions";
import { SessionsPane } from "./SessionsPane";

const PANES = { sessions: SessionsPane, attendance: AttendancePane, holders: HoldersPane };

/** The talks and workshops that ticket holders pick, who came, and who has a place. */
export function SessionsAgenda() {
  const { t } = useTranslation("eventSessions");
  const { canManage } = useWorkspace();
  const list = useCollection(sessionList);
  // False only when there are sessions and each has a null attendedCount. While the list loads, or
  // when it is empty, the attendance tab stays; a count of 0 is still a count.
  const isCounted = !list.data?.length || list.data.some(({ attendedCount }) => attendedCount !== null);
  // The sessions tab is always there, holders needs canManage and attendance needs isCounted. The
  // const assertion keeps the literal names, so that the chosen one can index PANES.
  const names = (["sessions", "attendance", "holders"] as const).filter(
    (name) => name === "sessions" || (name === "holders" ? canManage : isCounted),
  );
  const panes = names.map((value) => ({ value, label: t(`panes.${value}`) }));
  const [pane = "sessions", setPane] = useAddressTab(panes, undefined, "pane");
  useWalkthrough(sessionsWalkthrough, { enabled: !!list.data });
  const Pane = PANES[pane];
  return (
    <DashboardSectionShell actions={<AddSessionButton />}>
      <TabsGroup
        aria-label={t("panes.label")}
        data-walkthrough={sessionsWalkthrough.anchors.panes}
        tabs={panes}
        selectedValue={pane}
        onChange={setPane}
      />
      <SessionsLoadState of={list}>{(sessions) => <Pane sessions={sessions} />}</SessionsLoadState>
    </DashboardSectionShell>
  );
}

/** Keeps the content while it is read again, or when that fails. */
function SessionsLoadState({
  of: { data, error, isError, refetch },
  children,
}: {
  of: Loadable<SessionRecord[]>;
  children: (sessions: SessionRecord[]) => ReactNode;
}) {
  const { t } = useTranslation("eventSessions");
  if (data) return children(data);
  if (!isError) return <LoadingBar title={t("loading")} />;
  // Both a 404 and the not_available code mean that there is nothing to load here, so this state
  // has no retry button. Other failures fall through to the one below, which has.
  if (failureStatus(error) === 404 || failureCode(error) === "not_available")
    return (
      <EmptyState
        iconName="security"
        title={t("errors.notAvailableTitle")}
        description={t("errors.notAvailableBody")}
      />
    );
  return (
    <EmptyState
      iconName="warning"
      title={t("errors.loadTitle")}
      description={t("errors.loadBody")}
      actions={
        <Button size="sm" variant="tertiary" onClick={() => void refetch()}>
          {t("actions.retry")}
        </Button>
      }
    />
  );
}

/**
 * The editor is mounted only while adding, and with neither session nor item, so it opens as a
 * blank form. Viewers who can't manage get no button at all.
 */
function AddSessionButton() {
  const { t } = useTranslation("eventSessions");
  const { canManage } = useWorkspace();
  const [isAdding, setAdding] = useState(false);
  if (!canManage) return null;
  return (
    <>
      <Button
        data-walkthrough={sessionsWalkthrough.anchors.add}
        startIcon={<Icon name="plus" />}
        onClick={() => setAdding(true)}
      >
        {t("actions.add")}
      </Button>
      {isAdding && <SessionEditor onClose={() => setAdding(false)} />}
    </>
  );
}
