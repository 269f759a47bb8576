/*
 * Shows a brand's support inbox: filters and thread list on one side, the open conversation on the
 * other. The outer component checks the permission, and only then mounts the inner one, which
 * fetches the list. The open thread is held in the address rather than in state, so clicking a
 * row, the redirect on wide windows and a newly created request all open a thread by navigating.
 * Narrow windows show either the list or the conversation.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation, useNavigate, useParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { Button } from "@/kit/actions/Button";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { Pagination } from "@/kit/table/Pagination";
import { sentences } from "@/kit/values/sentences";
import { supportInboxWalkthrough } from "@/kit/walkthrough/definitions/messaging";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { contactNameOf } from "../support-thread";
import { ThreadList } from "../ThreadList";
import { useIsKsStaff } from "../use-messaging-access";
import { GetHelpModal } from "./GetHelpModal";
import { OpenThread } from "./OpenThread";
import { supportThreadsQuery } from "./support-service";
import { SupportInboxFilters } from "./SupportInboxFilters";
import { SupportThreadBadges } from "../SupportThreadBadges";

const { anchors } = supportInboxWalkthrough;
const LIST_REFRESH_MS = 30_000;

export function SupportInboxPage() {
  const { t } = useTranslation("supportInbox");
  const brand = useOpenBrand();
  // Either switch is enough: the general rollout flag or the brand's own. This doesn't decide who
  // gets in, the permission below does; it picks the staff-only badge or the wording of the
  // refusal.
  const isAvailable = isRolloutFlagOn("supportInbox") || !!brand.flagEnableSupportInbox;
  // The hook sits inside the condition but runs on every render, before either return, so the
  // order of hooks stays the same.
  if (useMay("brand.supportInbox")) return <SupportInbox brandId={brand.id} isStaffPreview={!isAvailable} />;

  // Used as the prefix of the translation keys: where the inbox is available but the permission is
  // lacking, the texts are `accessDenied.title` and `accessDenied.description`.
  const reason = isAvailable ? "accessDenied" : "notAvailable";
  return (
    <DashboardSectionShell title={t("title")}>
      <Callout role="alert" iconName="warning">
        <p>
          <strong>{t(`${reason}.title`)}</strong> {t(`${reason}.description`)}
        </p>
      </Callout>
    </DashboardSectionShell>
  );
}

/**
 * A component of its own so that its hooks, among them the polling list query, don't run for a
 * viewer without the permission.
 */
function SupportInbox({ brandId, isStaffPreview }: { brandId: string; isStaffPreview: boolean }) {
  const { t } = useTranslation("supportInbox");
  const { threadId } = useParams();
  const { search } = useLocation();
  const navigate = useNavigate();
  const isKsStaff = useIsKsStaff();
  const [isAsking, setAsking] = useState(false);
  const threads = usePagedList(supportThreadsQuery(brandId), {
    filters: { status: "active", channel: "", assignee: "" },
    // The list is fetched again every 30 seconds, so new conversations turn up without a reload.
    refetchInterval: () => LIST_REFRESH_MS,
  });
  useWalkthrough(supportInboxWalkthrough);

  const inbox = `/brand/${brandId}/support-inbox`;
  // Carries the current query string along, so opening thread 5 from `?channel=sms` leads to
  // `/brand/10/support-inbox/5?channel=sms` and the filter survives.
  const addressOf = ({ id }: { id: string }) => ({ pathname: `${inbox}/${id}`, search });
  const open = (thread: { id: string }) => void navigate(addressOf(thread));
  // Beside the list there is always a conversation, if there is one.
  const hasRoom = useWindowWidth((width) => width >= 1280);
  // Undefined while loading and when nothing matches. From 1280 px on, with no thread in the
  // address, the page redirects to this one. The redirect replaces the history entry; otherwise
  // Back would return to the bare inbox address and be sent forward again.
  const first = threads.data?.[0];
  // True only once the list has failed or come back empty with no thread in the address. While the
  // first load runs it is false, so the second column is kept with a loading panel and the layout
  // doesn't jump when the conversation arrives.
  const isListAlone = !threadId && !first && (threads.isError || !!threads.data);
  // Pagination appears only when the total exceeds one page: 60 threads at a page size of 25 give
  // Math.ceil(2.4) = 3 pages.
  const { page, pageSize, total, onPageChange } = threads.table.serverMode;
  // Part of a translation key: it tells an inbox without conversations from filters that match
  // none.
  const nothing = threads.isNarrowed ? "noMatches" : "empty";

  // With a thread in the address, filters and list are hidden below the xl breakpoint, leaving the
  // conversation alone on the screen. The pixel width in `hasRoom` has to agree with that
  // breakpoint, or a window could be redirected to a thread and lose its list. The `key` on the
  // conversation remounts it for another thread, so nothing typed or toggled in one is carried
  // into the next.
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t("subtitle")}
      badge={isStaffPreview && <StaffOnlyBadge />}
      walkthroughId={anchors.intro}
      actions={
        <Button
          variant="tertiary"
          data-walkthrough={anchors.actions}
          startIcon={<Icon name="question" />}
          onClick={() => setAsking(true)}
        >
          {t("getHelp.open")}
        </Button>
      }
    >
      <div className={cn(threadId && "tw:max-xl:hidden")}>
        <SupportInboxFilters list={threads} walkthroughId={anchors.filters} />
      </div>
      {hasRoom && !threadId && first && <Navigate replace to={addressOf(first)} />}
      <div
        className={cn(
          "tw:grid tw:grid-cols-1 tw:items-start tw:gap-4",
          !isListAlone && "tw:xl:grid-cols-[20rem_minmax(0,1fr)]",
        )}
      >
        <SurfaceCard
          as="section"
          aria-label={t("list.label")}
          data-walkthrough={anchors.threads}
          className={cn("tw:overflow-hidden tw:p-0 tw:md:p-0", threadId && "tw:max-xl:hidden")}
        >
          <LoadState
            of={threads}
            failedTitle={t("list.loadFailed")}
            empty={
              <EmptyState
                iconName="support"
                title={t(`list.${nothing}`)}
                description={sentences(
                  t(`list.${nothing}Body`),
                  threads.filters.status === "active" && t("list.resolvedElsewhere"),
                )}
              />
            }
          >
            {(rows) => (
              <>
                {threads.isCounted && (
                  <p
                    aria-live="polite"
                    className="tw:border-b tw:border-line tw:px-3 tw:py-2 tw:text-sm tw:text-ink-soft"
                  >
                    {t("list.count", { count: total })}
                  </p>
                )}
                <ThreadList
                  key={page}
                  threads={rows}
                  openId={threadId}
                  onOpen={open}
                  nameOf={(thread) => contactNameOf(thread) || t("unknownContact")}
                  notesOf={(thread) => <SupportThreadBadges thread={thread} />}
                />
                {total > pageSize && (
                  <div className="tw:border-t tw:border-line tw:p-2">
                    <Pagination current={page} total={Math.ceil(total / pageSize)} onChange={onPageChange} />
                  </div>
                )}
              </>
            )}
          </LoadState>
        </SurfaceCard>
        {threadId ? (
          <div data-walkthrough={anchors.conversation} className="tw:@container">
            <OpenThread key={threadId} {...{ brandId, threadId, isKsStaff }} listAddress={inbox + search} />
          </div>
        ) : (
          !isListAlone && (
            <SurfaceCard className="tw:max-xl:hidden">
              <LoadingPanel />
            </SurfaceCard>
          )
        )}
      </div>
      <GetHelpModal brandId={brandId} isOpen={isAsking} onClose={() => setAsking(false)} onCreated={open} />
    </DashboardSectionShell>
  );
}
