/*
 * Shows the comments on a brand's connected accounts, either as a filtered list or as the single
 * comment that the address names. The accounts load first, since both views need them, and a brand
 * without any gets an empty state instead. The list keeps filters, selection and loaded rows in
 * one hook, which feeds the table and the bar for hiding many at once. Both views take their row
 * actions from the same hook and must render its `dialogs`.
 */
import { useTranslation } from "react-i18next";
import { Link, useSearchParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { FilterBar } from "@/kit/table/FilterBar";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { labelled } from "@/kit/values/labelled";
import { FocusedItem, readPositiveIdParam } from "../frame/focused-item";
import { useSocialAccounts, type SocialAccount } from "../accounts/social-accounts";
import { SocialAccountSelector } from "../accounts/SocialAccountSelector";
import { SENTIMENT_VALUES } from "../accounts/SocialBadges";
import { SocialLayout } from "../frame/SocialLayout";
import { BulkHide } from "./BulkHide";
import { commentsQuery, fanNameOf } from "./comments";
import { CommentsTable } from "./CommentsTable";
import { useCommentActions } from "./useCommentActions";

export function CommentsInboxPage() {
  const { t } = useTranslation("socialComments");
  const brandId = useOpenBrand().id;
  const accounts = useSocialAccounts(brandId);
  // Someone without this right still sees that no account is connected, but gets no button to
  // connect one.
  const mayConnect = useMay("brand.social.accounts");
  const [address] = useSearchParams();
  // The names match the server's filters, as both values are passed on as filters unchanged. The
  // single comment is shown only if the address has both ids; with one missing, the list appears.
  const account_id = readPositiveIdParam(address, "account_id");
  const comment_id = readPositiveIdParam(address, "comment_id");
  return (
    <SocialLayout section="comments" subtitle={t("subtitle")}>
      <LoadState
        of={accounts}
        empty={
          <EmptyState
            iconName="link"
            title={t("noAccounts.title")}
            description={t("noAccounts.body")}
            actions={
              mayConnect && (
                <Button as={Link} to={`/brand/${brandId}/social/accounts`}>
                  {t("noAccounts.connect")}
                </Button>
              )
            }
          />
        }
      >
        {(connected) =>
          account_id && comment_id ? (
            <FocusedComment brandId={brandId} accounts={connected} named={{ account_id, comment_id }} />
          ) : (
            <CommentsList brandId={brandId} accounts={connected} />
          )
        }
      </LoadState>
    </SocialLayout>
  );
}

interface CommentsProps {
  brandId: string;
  accounts: SocialAccount[];
}

/**
 * The list with its filters and bulk bar. The filter bar is hidden when there is nothing to
 * narrow, and the empty state tells a search without matches from an inbox without comments. What
 * goes to the bulk bar is picked from the loaded rows by selected id, so an id whose row isn't
 * loaded is not sent.
 */
function CommentsList({ brandId, accounts }: CommentsProps) {
  const { t } = useTranslation("socialComments");
  // The names of the moods live with the analytics texts, hence the second translator.
  const { t: sentiments } = useTranslation("socialAnalytics", { keyPrefix: "sentiment.labels" });
  // An empty string stands for no narrowing, and filter values are strings: the checkbox writes
  // "1" or "", and an account id is stored as text. Reading it back, Number("") is 0, which `||
  // null` turns into no account chosen.
  const comments = useShowMore(commentsQuery(brandId), {
    filters: { account_id: "", sentiment: "", include_hidden: "" },
    pageSize: 25,
  });
  // `table` also says whether rows are still loading; the empty state below waits for that, so it
  // doesn't flash up before the first rows are there.
  const { filters, setFilters, selection, table } = comments;
  const actions = useCommentActions(brandId, accounts);
  // Built once per render so that the selected option can be looked up in the same array; a value
  // in the filter that matches no mood shows as none chosen.
  const moods = SENTIMENT_VALUES.map((value) => ({ value, label: sentiments(value) }));
  return (
    <>
      {!comments.isEmpty && (
        <FilterBar
          {...comments.filterBar}
          search={{ ...comments.filterBar.search, placeholder: t("filters.search") }}
          end={
            <TwCheckbox
              label={t("filters.includeHidden")}
              checked={filters.include_hidden === "1"}
              onChange={({ target }) => setFilters({ include_hidden: target.checked ? "1" : "" })}
            />
          }
        >
          {accounts.length > 1 && (
            <SocialAccountSelector
              accounts={accounts}
              allowAll
              value={Number(filters.account_id) || null}
              onChange={(id) => setFilters({ account_id: id ? String(id) : "" })}
            />
          )}
          <Select
            ariaLabel={t("filters.sentiment")}
            placeholder={t("filters.allSentiments")}
            isClearable
            options={moods}
            value={moods.find(({ value }) => value === filters.sentiment) ?? null}
            onChange={(mood) => setFilters({ sentiment: mood?.value ?? "" })}
          />
        </FilterBar>
      )}
      {comments.isError && comments.data && <RefreshFailedAlert onRetry={comments.refetch} />}
      <LoadState
        of={comments}
        failedTitle={t("errors.loadFailedTitle")}
        isEmpty={(rows) => !table.isLoading && !rows.length}
        empty={
          <EmptyState
            iconName="messaging"
            title={t(comments.isNarrowed ? "empty.filteredTitle" : "empty.title")}
            description={t(comments.isNarrowed ? "empty.filteredBody" : "empty.body")}
          />
        }
      >
        {() => (
          <CommentsTable
            {...table}
            accounts={accounts}
            actions={actions}
            selection={{
              ...selection,
              // A hidden comment has nothing left to hide, and the right to hide is asked for each
              // comment, so rows that the bulk request couldn't use can't be ticked.
              isSelectable: (comment) => !comment.isHidden && actions.mayHide(comment),
              // Names each row's checkbox by fan and text, so the boxes can be told apart without
              // seeing the row.
              labelOf: (comment) => labelled(fanNameOf(comment, t), comment.text),
            }}
          />
        )}
      </LoadState>
      <ShowMoreButton of={comments} />
      <BulkHide
        brandId={brandId}
        chosen={table.data.filter(({ id }) => selection.selectedIds.has(id))}
        onClear={() => selection.onChange(new Set())}
      />
      {actions.dialogs}
    </>
  );
}

/** The one comment that the address names. */
function FocusedComment({ brandId, accounts, named }: CommentsProps & { named: Record<string, number> }) {
  // Reuses the list's query, narrowed by both ids, and the same table with a single row, without
  // selection. Hidden comments are asked for as well, or a link to one would find nothing. The id
  // is turned into a number before it is compared, because the one from the address is a number.
  const actions = useCommentActions(brandId, accounts);
  return (
    <FocusedItem
      source={commentsQuery(brandId)}
      filters={{ ...named, include_hidden: 1 }}
      isNamed={({ id }) => Number(id) === named.comment_id}
    >
      {(comment) => (
        <>
          <CommentsTable accounts={accounts} actions={actions} data={[comment]} getRowId={({ id }) => id} />
          {actions.dialogs}
        </>
      )}
    </FocusedItem>
  );
}
