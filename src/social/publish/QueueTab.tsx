/*
 * Shows a brand's posts as a table, either the whole paged list or the single post that the
 * address names. Both ways end in PostsTable, which takes its rows from the caller and builds the
 * columns itself. What can be done with a post comes from the `actions` object handed in, so
 * clicks, buttons and menus hold no rules of their own here. How soon the posts are fetched again
 * is worked out by nextLookIn from the rows at hand.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { prefetchFirstPage, usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import type { DataTableColumn } from "@/kit/table/column";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { FocusedItem, readPositiveIdParam } from "../frame/focused-item";
import { platformKey, shortAccountName } from "../accounts/social-accounts";
import { SocialAccountAvatar } from "../accounts/SocialAccountAvatar";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { assigneeSource } from "../work/work-assignees";
import { PostCell, PostStatus, usePostTime } from "./post-cells";
import type { SocialPublishingAccount } from "./publishing-accounts";
import { chipCount, nextLookIn, postsQuery, QUEUE_CHIPS, readCounts, type SocialPost } from "./social-post";
import type { PostActions } from "./usePostActions";

/**
 * The prefetch and the list must start from the same filters. If they differed, the page fetched
 * ahead would answer another question than the list asks.
 */
const FILTERS = { status: "", account_id: "" };

export const prefetchQueue = (brandId: string) => prefetchFirstPage(postsQuery(brandId), { filters: FILTERS });

interface QueueTabProps {
  brandId: string;
  accounts: SocialPublishingAccount[];
  actions: PostActions;
  onCreate: () => void;
}

/**
 * An `item_id` in the address replaces the list, its filters and its empty states with one row.
 * With `item_id=42` the source is asked for 42, and `isNamed` then picks the post whose id is 42.
 * Without a usable id the list is shown.
 */
export function QueueTab(props: QueueTabProps) {
  const [address] = useSearchParams();
  const item_id = readPositiveIdParam(address, "item_id");
  if (!item_id) return <PostList {...props} />;
  return (
    <FocusedItem
      source={postsQuery(props.brandId)}
      filters={{ item_id }}
      isNamed={({ id }) => id === item_id}
      refetchInterval={nextLookIn}
    >
      {(post) => <PostsTable {...props} data={[post]} getRowId={({ id }) => String(id)} />}
    </FocusedItem>
  );
}

function PostList(props: QueueTabProps) {
  const { t } = useTranslation("socialPublish");
  const { brandId, accounts, onCreate } = props;
  // The chips, the account selector and the table all work on this one list. Each control passes
  // only its own filter to `setFilters`.
  const posts = usePagedList(postsQuery(brandId), {
    filters: FILTERS,
    // The interval follows the loaded rows, so it is worked out anew as they change. The first
    // argument isn't needed.
    refetchInterval: (_, rows) => nextLookIn(rows),
  });
  const { filters, setFilters } = posts;
  // The counts come with the list's own answer, so the chips need no request of their own.
  const counts = readCounts(posts.meta);
  // The filters are hidden only when `posts.isEmpty` holds; a narrowed list without matches gets
  // its own message. When a refresh fails, the alert joins the rows already loaded instead of
  // replacing them. LoadState may call the list empty only once the table has stopped loading, or
  // the empty message would flash up while rows are on their way.
  return (
    <>
      {!posts.isEmpty && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
          <TabsGroup
            aria-label={t("queue.columns.status")}
            selectedValue={filters.status}
            onChange={(status) => setFilters({ status })}
            tabs={Object.entries(QUEUE_CHIPS).map(([value, name]) => ({
              value,
              label: (
                <>
                  {t(`chips.${name}`)}{" "}
                  <span className="tw:font-normal tw:tabular-nums">{chipCount(value, counts)}</span>
                </>
              ),
            }))}
          />
          {accounts.length > 1 && (
            <SocialAccountSelector
              className="tw:w-full tw:sm:w-72"
              accounts={accounts}
              allowAll
              value={Number(filters.account_id) || null}
              onChange={(id) => setFilters({ account_id: id ? String(id) : "" })}
            />
          )}
        </div>
      )}
      {posts.isError && posts.data && <RefreshFailedAlert onRetry={posts.refetch} />}
      <LoadState
        of={posts}
        failedTitle={t("loadFailed")}
        isEmpty={(rows) => !posts.table.isLoading && !rows.length}
        empty={
          posts.isNarrowed ? (
            <EmptyState title={t("queue.noMatches")} />
          ) : (
            <EmptyState
              iconName="edit"
              title={t("queue.empty.title")}
              description={t("queue.empty.description")}
              actions={<Button onClick={onCreate}>{t("queue.empty.cta")}</Button>}
            />
          )
        }
      >
        {() => <PostsTable {...props} {...posts.table} />}
      </LoadState>
    </>
  );
}

/**
 * The columns are left out because PostsTable makes them. The rest of the table's props pass
 * through, which lets a single post and a paged list use the same component.
 */
type PostsTableProps = Pick<QueueTabProps, "brandId" | "accounts" | "actions"> &
  Omit<DataTableProps<SocialPost>, "columns">;

/**
 * `table.data` is used twice: as the rows of the table and as `shown`, which lets each post cell
 * know the rows around it.
 */
function PostsTable({ brandId, accounts, actions, ...table }: PostsTableProps) {
  const { t } = useTranslation("socialPublish");
  const columns = usePostColumns({ brandId, accounts, actions, shown: table.data });
  return (
    <DataTable
      {...table}
      aria-label={t("tabs.queue")}
      columns={columns}
      onRowClick={actions.edit}
      isRowClickable={actions.canEdit}
      getRowActions={(post) => {
        // A post without a next step gets an empty list, so its row has no button but keeps its
        // menu.
        const step = actions.nextStepOf(post);
        return step ? [{ type: "button", content: step.label, onClick: step.onClick }] : [];
      }}
      rowMenu={actions.menuOf}
      actionsWidth="216px"
    />
  );
}

/**
 * Builds the columns from the accounts and actions passed in, and looks up the authors' names
 * itself. The three translators differ in scope: `t` is limited to the queue's words, while
 * `publishing` and `social` reach words outside it.
 */
function usePostColumns(
  props: Pick<QueueTabProps, "brandId" | "accounts" | "actions"> & { shown: readonly SocialPost[] },
) {
  const { brandId, accounts, actions, shown } = props;
  const { t } = useTranslation("socialPublish", { keyPrefix: "queue" });
  const { t: publishing } = useTranslation("socialPublish");
  const { t: social } = useTranslation("social");
  const timeOf = usePostTime();
  const source = assigneeSource(brandId, "");
  // One search serves all rows, so there is no request per author. The added "names" gives this
  // result its own cache entry beside the others under the source's key.
  const team = useQuery({
    queryKey: [...source.key, "names"],
    queryFn: () => source.search("", { offset: 0, page: 1 }),
  });
  const columns: DataTableColumn<SocialPost>[] = [
    {
      key: "post",
      title: t("columns.post"),
      width: "minmax(240px, 3fr)",
      render: (post) => <PostCell post={post} shown={shown} accounts={accounts} />,
    },
    {
      key: "account",
      title: t("columns.account"),
      width: "minmax(130px, 1fr)",
      render({ accountId }) {
        // A post can outlast its account in this list. The cell then says so in words, since the
        // avatar and name both need the account.
        const account = accounts.find(({ id }) => id === accountId);
        if (!account) return publishing("composer.accountGone");
        return (
          <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-2">
            <SocialAccountAvatar account={account} size={24} />
            <NotedCell notes={social(platformKey(account.platform))}>{shortAccountName(account, social)}</NotedCell>
          </span>
        );
      },
    },
    {
      key: "when",
      title: t("columns.when"),
      width: "minmax(150px, 1.3fr)",
      render: (post) => timeOf(post, actions.canRetry(post)),
    },
    {
      key: "status",
      title: t("columns.status"),
      width: "minmax(150px, 1fr)",
      isMobileSummary: true,
      render: (post) => <PostStatus post={post} />,
    },
    {
      key: "createdBy",
      title: t("columns.createdBy"),
      width: "minmax(100px, 1fr)",
      // Option values are text and author ids are numbers, so an id of 42 is compared as "42". The
      // general word stands in while the names load, when that search failed, and for an author
      // who isn't among its options.
      render: ({ createdByCustomerId }) =>
        team.data?.options.find(({ value }) => value === String(createdByCustomerId))?.label ?? t("teamMember"),
    },
  ];
  return columns;
}
