import { useTranslation } from "react-i18next";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import type { DataTableProps } from "@/kit/table/data-table-props";
import type { SocialAccount } from "../social-accounts";
import { FanCell, MetaCell } from "./comment-cells";
import type { SocialComment } from "./comments";
import type { useCommentActions } from "./useCommentActions";

interface CommentsTableProps extends Omit<DataTableProps<SocialComment>, "columns"> {
  accounts: readonly SocialAccount[];
  actions: ReturnType<typeof useCommentActions>;
}

export function CommentsTable({ accounts, actions, ...table }: CommentsTableProps) {
  const { t } = useTranslation("socialComments");
  const columns: DataTableColumn<SocialComment>[] = [
    {
      key: "text",
      title: t("columns.comment"),
      width: "minmax(340px, 1fr)",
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
      render: (comment) => <MetaCell comment={comment} />,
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
