/*
 * Lists the current user's recorded runs and opens one of them in place of the list. `runId` alone
 * decides which of the two is seen: choosing a row sets it, which enables the second query, and
 * the back button clears it. Both queries read through the shell, as does the deletion of the
 * runs, which asks for confirmation and then has the list read again.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { searchFor } from "@/kit/values/typed-search";
import type { AgentRunMetadata } from "../../protocol/run-records";
import { currentUserId, type Shell } from "../../run/shell-run";
import { runReasonLabel } from "../log/log-labels";
import { PastRunDetail } from "./PastRunDetail";

// The runs are on this computer's disk: they need no connection, and are read whenever they are shown.
const FROM_DISK = { gcTime: 0, staleTime: 0, retry: false, networkMode: "always" } as const;
/**
 * A reason without an entry here gets the `pending` badge in the list.
 */
const REASON_BADGES: Record<string, BadgeVariant> = { end_turn: "success", cancelled: "silver" };

const Line = ({ children }: { children: string }) => (
  <p className="tw:py-6 tw:text-center tw:text-sm tw:text-ink-soft">{children}</p>
);

/** The runs that the desktop shell has recorded. */
export function PastRuns({ shell }: { shell: Shell }) {
  const { t } = useTranslation("agent", { keyPrefix: "history" });
  const [runId, setRunId] = useState<string>();
  // This query stays in use while a single run is open, so its result is still there when the user
  // goes back to the list.
  const runs = useQuery({
    queryKey: ["agent-past-runs"],
    queryFn: () => shell.listPastRuns(currentUserId()),
    ...FROM_DISK,
  });
  // `runId` is part of the key, so each run has its own result and the data of one is not shown
  // under another.
  const run = useQuery({
    queryKey: ["agent-past-run", runId],
    // The `!` holds because `enabled` keeps this query from running until a run is chosen.
    queryFn: () => shell.readPastRun(runId!, currentUserId()),
    enabled: !!runId,
    ...FROM_DISK,
  });
  // The refetch is chained to the deletion, so the write ends only after the list has been read
  // again. By default `refetch` resolves even when the reading fails; the failure then shows in
  // place of the list, with its retry button, and not as a failed deletion.
  const forget = useWrite({
    write: () => shell.forgetPastRuns(currentUserId()).then(() => runs.refetch()),
    confirm: {
      title: t("forget.title"),
      message: t("forget.message"),
      confirmLabel: t("forget.action"),
      tone: "danger",
    },
  });

  // The order of the cases matters: an open run comes first, even if the list has failed, then the
  // failure, then a list with entries. In the last case an empty array means that nothing is
  // recorded, and undefined that the list is still being read.
  return (
    <div className="tw:min-h-0 tw:grow tw:overflow-y-auto tw:overscroll-contain tw:p-4">
      <div className="tw:mx-auto tw:flex tw:max-w-205 tw:flex-col tw:gap-3">
        {runId ? (
          <>
            <Button
              variant="transparent"
              size="sm"
              fitContent
              className="tw:px-0"
              startIcon={<Icon name="left-arrow" size={14} />}
              onClick={() => setRunId(undefined)}
            >
              {t("allRuns")}
            </Button>
            {run.data ? <PastRunDetail {...run.data} /> : <Line>{t(run.isPending ? "loading" : "unreadable")}</Line>}
          </>
        ) : runs.isError ? (
          <RetryPanel title={t("failed")} onRetry={() => void runs.refetch()} />
        ) : runs.data?.length ? (
          <>
            <PastRunsList runs={runs.data} onOpen={setRunId} />
            <Button variant="secondary" size="sm" fitContent onClick={() => forget.start(undefined)}>
              {t("forget.action")}
            </Button>
          </>
        ) : (
          <Line>{t(runs.data ? "empty" : "loading")}</Line>
        )}
      </div>
      {forget.dialog}
    </div>
  );
}

function PastRunsList({ runs, onOpen }: { runs: AgentRunMetadata[]; onOpen: (runId: string) => void }) {
  const { t } = useTranslation("agent", { keyPrefix: "history" });
  const { moment } = useFormat();
  // Lives in the list and not in the parent, so opening a run, which unmounts the list, also
  // clears the search.
  const [search, setSearch] = useState("");
  const isFound = searchFor(search);
  // The search is given the reason as recorded, such as `end_turn`, and not the label that the
  // badge shows. The count in the placeholder is that of all runs, whatever the search finds.
  const matches = runs.filter(({ prompt, reason }) => isFound(prompt, reason));
  return (
    <>
      <SearchInput
        size="sm"
        value={search}
        onChange={setSearch}
        placeholder={t("searchPlaceholder", { count: runs.length })}
      />
      {!matches.length && <Line>{t("noMatches")}</Line>}
      {matches.map(({ runId, prompt, startedAt, reason, toolCallCount }) => (
        <button
          key={runId}
          type="button"
          onClick={() => onOpen(runId)}
          className="tw:rounded-control tw:border tw:border-line tw:px-3 tw:py-2 tw:text-left tw:hover:bg-hover"
        >
          <span className="tw:block tw:truncate tw:font-medium">{prompt}</span>
          <span className="tw:mt-1 tw:flex tw:items-center tw:gap-2 tw:text-xs tw:text-ink-soft">
            {moment(startedAt)}
            {reason && (
              <Badge
                as="span"
                size="small"
                variant={REASON_BADGES[reason] ?? "pending"}
                text={runReasonLabel(reason).label}
              />
            )}
            <span className="tw:ml-auto">{t("toolCount", { count: toolCallCount })}</span>
          </span>
        </button>
      ))}
    </>
  );
}
