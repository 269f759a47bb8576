/*
 * Lays out fan comments as a two-column table: who wrote what on the left, time and state on the
 * right. Rows and the other table settings pass straight through to `DataTable`, while this code
 * supplies the columns and takes the row's buttons and menu from `actions`. The ids of suspected
 * scams are read once for the table, and each row then looks itself up among them.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import type { DataTableProps } from "@/kit/table/data-table-props";
import { useAssistantSuggestions } from "../assistant/assistant-queries";
import type { SocialAccount } from "../accounts/social-accounts";
import { FanCell, MetaCell } from "./comment-cells";
import type { SocialComment } from "./comments";
import type { useCommentActions } from "./useCommentActions";

interface CommentsTableProps extends Omit<DataTableProps<SocialComment>, "columns"> {
  accounts: readonly SocialAccount[];
  actions: ReturnType<typeof useCommentActions>;
}

/** The comments that the assistant would hide. */
function usePossibleScams(): Set<string> {
  // Only pending suggestions count, so one that has been settled no longer marks its comment after
  // the next read.
  const { data } = useAssistantSuggestions(useOpenBrand().id, { status: "pending", kind: "hide_comment" });
  const ids = data?.rows.flatMap(({ payload }) =>
    payload.kind === "hide_comment" ? payload.hideComment.commentId : [],
  );
  // Until the suggestions are read `ids` is undefined, which gives an empty set and no marks.
  // `Set.has` doesn't convert, so a numeric 4 would never match the comment id "4" without
  // `String`.
  return new Set(ids?.map(String));
}

export function CommentsTable({ accounts, actions, ...table }: CommentsTableProps) {
  const { t } = useTranslation("socialComments");
  const scams = usePossibleScams();
  const columns: DataTableColumn<SocialComment>[] = [
    {
      key: "text",
      title: t("columns.comment"),
      width: "minmax(340px, 1fr)",
      // With a single account its name would tell the rows apart in no way, so it is left out; an
      // account that isn't in the list is left out too.
      render: (comment) => (
        <FanCell
          comment={comment}
          account={accounts.length > 1 ? accounts.find(({ id }) => id === comment.accountId) : undefined}
        />
      ),
    },
    {
      key: "commentedAt",
      title: t("columns.meta"),
      width: "190px",
      render: (comment) => <MetaCell comment={comment} isPossibleScam={scams.has(comment.id)} />,
    },
  ];
  return (
    <DataTable
      {...table}
      aria-label={t("title")}
      columns={columns}
      getRowActions={actions.buttonsOf}
      rowMenu={actions.menuOf}
      mobileBreakpoint={800}
    />
  );
}
