/*
 * Shows a presale's sign-ups in a paged table, with a tab for each status and a button that opens
 * the launch dialog. The counts on the tabs and on the button come from the metadata that arrives
 * with the list, not from the rows on the current page. Choosing a tab sets the status filter of
 * that same list. The dialog is rendered inside the opened workflow's content, because it needs
 * the loaded workflow with its lock version.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useColumn } from "@/kernel/lists/columns";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { noted } from "@/kit/values/sentences";
import { OpenedWorkflow } from "./OpenedWorkflow";
import { readSignupCounts, SIGNUP_STATUSES, signupsQuery, type PresaleSignup } from "./workflow";

/**
 * The dialog's module is imported dynamically, so its form and ticket picker aren't pulled in by a
 * static import here.
 */
const PresaleLaunchDialog = whenWanted(
  async () => (await import("./PresaleLaunchDialog")).PresaleLaunchDialog,
  ["events"],
);

interface PresaleSignupsProps {
  brandId: string;
  workflowId: number;
  onClose: () => void;
}

/** The fans whom a presale has collected, and the way to invite them. */
export function PresaleSignups({ brandId, workflowId, onClose }: PresaleSignupsProps) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "presaleRoster" });
  // An empty status means no filter and is also the value of the "all" tab, so the two must stay
  // the same.
  const signups = usePagedList(signupsQuery(brandId, workflowId), {
    prefix: "signup_",
    filters: { status: "" },
    pageSize: 25,
  });
  const counts = readSignupCounts(signups.meta);
  // A status that the metadata doesn't name counts as 0, as does each one before the metadata has
  // come. With only { ready: 3 }, the total below is 3 and the other tabs show 0.
  const countOf = (status: string) => counts[status] ?? 0;
  const all = SIGNUP_STATUSES.reduce((sum, status) => sum + countOf(status), 0);
  const [isLaunching, setLaunching] = useState(false);
  const column = useColumn<PresaleSignup>();
  const nameOf = ({ firstName, username }: PresaleSignup) => firstName ?? (username ? `@${username}` : t("unknownFan"));

  // The launch button waits for the metadata, so it doesn't show a count of 0 that merely means
  // "not known yet". A real 0 still opens the dialog, which then says that nobody is ready. The
  // empty state likewise waits until the table has stopped loading, and drops its description when
  // a filter has narrowed the list.
  return (
    <OpenedWorkflow
      brandId={brandId}
      workflowId={workflowId}
      titleOf={(workflow) => (workflow?.name ? t("title", { name: workflow.name }) : t("titleBare"))}
      actions={() =>
        signups.meta && <Button onClick={() => setLaunching(true)}>{t("launch", { count: countOf("ready") })}</Button>
      }
      onClose={onClose}
    >
      {(workflow) => (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <p className="tw:text-ink-soft">{t("intro")}</p>
          {!signups.isEmpty && (
            <TabsGroup
              aria-label={t("columns.status")}
              selectedValue={signups.filters.status}
              onChange={(status) => signups.setFilters({ status })}
              tabs={[
                { value: "", label: t("filterAll", { count: all }) },
                ...SIGNUP_STATUSES.map((value) => ({ value, label: noted(t(`status.${value}`), countOf(value)) })),
              ]}
            />
          )}
          <LoadState
            of={signups}
            failedTitle={t("loadFailed")}
            isEmpty={(rows) => !signups.table.isLoading && !rows.length}
            empty={
              <EmptyState
                title={t("empty.title")}
                description={signups.isNarrowed ? undefined : t("empty.description")}
              />
            }
          >
            {() => (
              <DataTable
                {...signups.table}
                aria-label={t("titleBare")}
                columns={[
                  {
                    key: "firstName",
                    title: t("columns.fan"),
                    width: "minmax(150px, 1.5fr)",
                    // The avatar is hidden from screen readers because the same name stands beside
                    // it as text.
                    render: (signup) => (
                      <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
                        <InlineAvatar name={nameOf(signup)} imageUrl={signup.profilePictureUrl} ariaHidden />
                        <span className="tw:truncate">{nameOf(signup)}</span>
                      </span>
                    ),
                  },
                  {
                    key: "email",
                    title: t("columns.email"),
                    width: "minmax(170px, 2fr)",
                    // A sign-up can exist before its email is known, and the cell then says so
                    // instead of staying blank.
                    render: ({ email }) => email ?? t("noEmailYet"),
                  },
                  {
                    key: "status",
                    title: t("columns.status"),
                    width: "minmax(170px, 1.5fr)",
                    isMobileSummary: true,
                    // The badge reads its words from the same catalogue keys as the tabs, so both
                    // name a status alike.
                    render: ({ status }) => (
                      <StatusBadge size="small" status={status} texts="socialWorkflows:presaleRoster.status" />
                    ),
                  },
                  column.moment("createdAt", t("columns.since"), { sortable: false }),
                ]}
              />
            )}
          </LoadState>
          {isLaunching && (
            <PresaleLaunchDialog
              brandId={brandId}
              workflow={workflow}
              readyCount={countOf("ready")}
              onClose={() => setLaunching(false)}
            />
          )}
        </div>
      )}
    </OpenedWorkflow>
  );
}
