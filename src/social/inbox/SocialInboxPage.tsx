/*
 * Shows the list of conversations and the open one, side by side on wide screens and one at a time
 * below that. The address decides which conversation is open: clicks, the back button and the
 * automatic first choice change `thread_id`, and the rest follows from it. Whether the user is
 * typing is kept here, since it comes up from the conversation and goes into the presence query,
 * whose answer feeds both the list and the conversation.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { Pagination } from "@/kit/table/Pagination";
import { sentences } from "@/kit/values/sentences";
import { SupportThreadBadges } from "@/messaging/SupportThreadBadges";
import { ThreadList } from "@/messaging/ThreadList";
import { readPositiveIdParam } from "../frame/focused-item";
import { LiveUpdatesBar } from "../frame/LiveUpdatesBar";
import { SocialLayout } from "../frame/SocialLayout";
import { useSocialLive } from "../frame/SocialLiveProvider";
import { inboxPath, inboxThreadsQuery, presenceQuery } from "./inbox";
import { InboxConversation } from "./InboxConversation";
import { PresenceLine } from "./PresenceLine";

/**
 * These are the values of the status filter and also the ends of the `statuses.` translation keys,
 * in the order of the tabs.
 */
const STATUSES = ["active", "resolved", "all"];

export function SocialInboxPage() {
  const { t } = useTranslation("socialInbox");
  const brandId = useOpenBrand().id;
  const live = useSocialLive("inbox", `${inboxPath(brandId)}/threads`);
  const [address, setAddress] = useSearchParams();
  // Serves as the `key` of the conversation too, so opening another one mounts it afresh and no
  // local state, such as a half-written form, carries over.
  const openId = readPositiveIdParam(address, "thread_id");
  // `setTyping` is handed down as it is: a state setter keeps its identity between renders, which
  // the effect in the reply box relies on.
  const [isTyping, setTyping] = useState(false);
  // Viewers are looked up by thread id. The empty default lets the rows render before the first
  // answer, with no presence line.
  const { data: present = {} } = useQuery(presenceQuery(brandId, openId, isTyping));
  const threads = usePagedList(inboxThreadsQuery(brandId), { filters: { status: "active" }, pageSize: 25 });
  // 51 conversations at 25 a page make `Math.ceil(51 / 25)`, 3 pages; with 25 or fewer there is no
  // pagination. The page number is also the list's `key`, so another page starts with a fresh
  // list.
  const { page, pageSize, total, onPageChange } = threads.table.serverMode;

  // Passing `null` closes the conversation. Only `thread_id` is touched, so other parameters in
  // the address survive, and the scroll position stays where it was.
  const open = (id: string | null, replace = false) =>
    setAddress(
      (now) => {
        if (id) now.set("thread_id", id);
        else now.delete("thread_id");
        return now;
      },
      { replace, preventScrollReset: true },
    );
  // Beside the list there is always a conversation, if there is one.
  const hasRoom = useWindowWidth((width) => width >= 1280);
  // Undefined while the list loads or when it is empty, in which case nothing is opened.
  const first = threads.data?.[0]?.id;
  // `open` is a new function on each render. As an effect event it can be called from the effect
  // below without being a dependency. It replaces the history entry; otherwise the browser's Back
  // would lead to the address without a conversation, and the effect would open one again at once.
  const openFirst = useEffectEvent((id: string) => open(id, true));
  // Needs all three: a width of at least 1280 pixels, no open conversation and a first row. On a
  // narrow screen the list has to stay visible, and going back there would be impossible if the
  // first row opened itself. A conversation that is already open is left alone when a filter
  // changes the first row.
  useEffect(() => {
    if (hasRoom && !openId && first) openFirst(first);
  }, [hasRoom, openId, first]);

  // Picks the wording of the empty list: "filtered" leads to `empty.filtered` and
  // `empty.filteredBody`.
  const nothing = threads.isNarrowed ? "filtered" : "none";
  return (
    <SocialLayout
      section="inbox"
      title={t("title")}
      subtitle={t("subtitle")}
      actions={<LiveUpdatesBar {...live.bar} />}
    >
      <div className={cn("tw:flex tw:flex-col tw:gap-4", openId && "tw:max-xl:hidden")}>
        <TabsGroup
          aria-label={t("filters.status")}
          tabs={STATUSES.map((value) => ({ value, label: t(`statuses.${value}`) }))}
          selectedValue={threads.filters.status}
          onChange={(status) => threads.setFilters({ status })}
        />
        <FilterBar {...threads.filterBar} search={{ ...threads.filterBar.search, placeholder: t("filters.search") }} />
      </div>
      <div
        className={cn(
          "tw:grid tw:grid-cols-1 tw:items-start tw:gap-4",
          openId && "tw:xl:grid-cols-[20rem_minmax(0,1fr)]",
        )}
      >
        <SurfaceCard
          as="section"
          aria-label={t("list")}
          className={cn("tw:overflow-hidden tw:p-0 tw:md:p-0", openId && "tw:max-xl:hidden")}
        >
          <LoadState
            of={threads}
            failedTitle={t("errors.listFailed")}
            empty={
              <EmptyState
                iconName="messaging"
                title={t(`empty.${nothing}`)}
                description={sentences(
                  t(`empty.${nothing}Body`),
                  threads.filters.status === "active" && t("empty.resolvedElsewhere"),
                )}
              />
            }
          >
            {(rows) => (
              <>
                <ThreadList
                  key={page}
                  threads={rows}
                  openId={openId ? String(openId) : undefined}
                  onOpen={({ id }) => open(id)}
                  nameOf={({ contactName }) => contactName || t("unknownFan")}
                  notesOf={(thread) => (
                    <>
                      <SupportThreadBadges thread={thread} />
                      <PresenceLine variant="compact" viewers={present[thread.id]} />
                    </>
                  )}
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
        {openId && (
          <div className="tw:@container tw:flex tw:flex-col tw:gap-3">
            <Button
              variant="ghost"
              size="sm"
              fitContent
              className="tw:xl:hidden"
              startIcon={<Icon name="chevron-left" />}
              onClick={() => open(null)}
            >
              {t("back")}
            </Button>
            <InboxConversation
              key={openId}
              brandId={brandId}
              threadId={String(openId)}
              viewers={present[openId]}
              onTyping={setTyping}
              onBack={() => open(null)}
            />
          </div>
        )}
      </div>
    </SocialLayout>
  );
}
