/*
 * Shows the commission statements page by page in a table. CursorPages fetches with the key and
 * function from statementPages and hands the rows of each page to DataTable, whose columns turn
 * them into cells. A click on a row and the link in its first cell lead to the same address, since
 * both come from pageOf.
 */
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { EmptyState } from "@/kit/status/EmptyState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { travelStatementsWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useTravelFormat } from "../booking/useTravelFormat";
import { CursorPages } from "./cursor-pages";
import { statementFailure, statementPages, type Statement } from "./statements";

const pageOf = ({ id }: Statement) => `/travel-commission-statements/${id}`;

export function StatementList({ actorId }: { actorId: string }) {
  const { t } = useTranslation("travelStatements");
  const format = useTravelFormat();
  const navigate = useNavigate();
  return (
    <div data-walkthrough={travelStatementsWalkthrough.anchors.statements}>
      <CursorPages
        {...statementPages(actorId)}
        failureText={(failure) => t(statementFailure(failure))}
        labels={{ previous: t("previous"), next: t("next") }}
        isEmpty={({ rows }) => !rows.length}
        empty={<EmptyState iconName="receipt" title={t("empty")} />}
      >
        {({ rows }) => (
          <DataTable
            aria-label={t("title")}
            data={rows}
            getRowId={({ id }) => id}
            onRowClick={(statement) => void navigate(pageOf(statement))}
            columns={[
              {
                key: "name",
                title: t("statement"),
                width: "minmax(220px, 3fr)",
                // The fallback uses || because a missing name arrives as "": a statement with id
                // "12" and no name is shown by the "numbered" text with 12. An empty periodFrom
                // also skips the day range.
                render: (statement) => (
                  <NotedCell notes={statement.periodFrom && format.dayRange(statement.periodFrom, statement.periodTo)}>
                    <RowLink to={pageOf(statement)}>
                      {statement.name || t("numbered", { number: statement.id })}
                    </RowLink>
                  </NotedCell>
                ),
              },
              {
                key: "matched",
                title: t("matched"),
                isMobileSummary: true,
                // Both counts are compared with null, as 0 is a real count: 0 matched of 14 reads
                // "0 / 14", which a plain truth test would turn into a dash.
                render: ({ matchedCount, lineCount }) =>
                  matchedCount === null || lineCount === null ? "—" : `${matchedCount} / ${lineCount}`,
              },
              {
                key: "amount",
                title: t("amount"),
                align: "right",
                render: format.sentSum,
              },
            ]}
          />
        )}
      </CursorPages>
    </div>
  );
}
