/*
 * Shows one task in full and lets the user acknowledge or resolve it. It opens on the row taken
 * from the list and switches to the task's own record once that has loaded. Both actions go
 * through one banking write, which sends the version of the task on display. Resolving first asks
 * for a note in a dialog; acknowledging is sent straight away.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { bankingPath, bankingQuery } from "../../requests/banking-reads";
import { useBankingWrite } from "../../useBankingWrite";
import { SlaBadge } from "./ActionTaskCard";
import { ActionCentreTask, actionTaskSlaState, formatDecimalAmount, subjectAddress } from "./task";
import { TASKS_PATH, tasksKey, taskTexts } from "./task";

interface Props {
  brandId: string;
  /**
   * The row as it was when clicked. Its id decides which record is read, so it must stay the same
   * task while the drawer is open.
   */
  listed: ActionCentreTask;
  nowMs: number;
  onClose: () => void;
}

export function TaskDrawer({ brandId, listed, nowMs, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "actionCenter" });
  const format = useFormat();
  // Shared by the read and both actions, which add their own name as a last segment. The id is
  // encoded to remain one segment.
  const path = `${TASKS_PATH}/${encodeURIComponent(listed.id)}`;
  // The listed row fills the drawer while the detail loads and remains if that read fails, so
  // there is no loading state to handle.
  const task =
    useQuery(bankingQuery({ key: tasksKey(brandId, "detail", listed.id), path, of: ActionCentreTask })).data ?? listed;
  const [isResolving, setIsResolving] = useState(false);
  const act = useBankingWrite({
    brandId,
    // The action's name is used as the end of the path and again in the key of the success text,
    // so a new action needs both. `expected_version` follows `task`, so it rises from the listed
    // version to the loaded one as soon as the detail arrives.
    write: ({ action, note }: { action: "acknowledge" | "resolve"; note?: string }, attempt) =>
      apiClient.post(bankingPath(brandId, `${path}/${action}`), { expected_version: task.version, note }, attempt),
    success: (_, { action }) => t(`done.${action}`),
    failure: t("actionFailed"),
  });
  const { title, advice, owner, severity } = taskTexts(task);
  // Undefined for a kind of subject without a page; its label is then plain text, or a dash if
  // that is empty too.
  const address = subjectAddress(brandId, task.subject);

  // A resolved task has no footer. Acknowledging is offered only in status "open", so a task in
  // another unresolved status can only be resolved.
  const footer = task.status !== "resolved" && (
    <>
      {task.status === "open" && (
        <Button
          variant="tertiary"
          isLoading={act.isPending}
          onClick={() => act.start({ action: "acknowledge" })}
          data-confirms
        >
          {t("acknowledge")}
        </Button>
      )}
      <Button onClick={() => setIsResolving(true)}>{t("resolve")}</Button>
    </>
  );
  // History entries carry no id, so their position is the key. An action without its own text
  // falls to `history.other`, as i18next tries the keys in order. The note kept in memory is named
  // after the task, which keeps the drafts of two tasks apart.
  return (
    <Drawer open title={title} footer={footer} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-5">
        {advice && <p className="tw:text-sm tw:text-ink-soft">{advice}</p>}
        <DefinitionList layout="rows">
          <DefinitionItem label={t("facts.about")}>
            {address ? (
              <Link className="tw:link" to={address}>
                {task.subject.label}
              </Link>
            ) : (
              task.subject.label || "—"
            )}
          </DefinitionItem>
          {task.amount && (
            <DefinitionItem label={t("facts.amount")}>
              {formatDecimalAmount(task.amount, task.currency, format.locale)}
            </DefinitionItem>
          )}
          <DefinitionItem label={t("facts.state")}>
            <SlaBadge state={actionTaskSlaState(task, nowMs)} />
          </DefinitionItem>
          <DefinitionItem label={t("facts.severity")}>{severity}</DefinitionItem>
          <DefinitionItem label={t("facts.owner")}>{owner}</DefinitionItem>
          <DefinitionItem label={t("facts.due")}>{format.moment(task.dueAt)}</DefinitionItem>
        </DefinitionList>
        <Timeline ariaLabel={t("history.title")}>
          {task.history.map(({ action, at, by, note }, place) => (
            <TimelineItem
              key={place}
              title={t([`history.${action}`, "history.other"])}
              timestamp={format.moment(at)}
              meta={by.name}
              tone={action === "resolved" ? "success" : "neutral"}
            >
              {note}
            </TimelineItem>
          ))}
        </Timeline>
      </div>
      <ReasonDialog
        isOpen={isResolving}
        title={t("resolveTitle")}
        label={t("resolveNote")}
        required={t("resolveNoteRequired")}
        maxLength={500}
        confirmLabel={t("resolve")}
        onConfirm={(note) => act({ action: "resolve", note })}
        onClose={() => setIsResolving(false)}
      >
        <KeptInMemory name={`task:${task.id}`} />
      </ReasonDialog>
    </Drawer>
  );
}
