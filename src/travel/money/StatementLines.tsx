/*
 * Shows a commission statement with its period, sum and lines, and leads from each line to the
 * page where it is matched. The statement is read first, and the pages of lines mount inside its
 * card, so they aren't asked for until it has loaded. The uploaded file, where there is one, is
 * fetched separately on demand. Reads carry the user's id as well as the statement's.
 */
import { useMutation, useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { reportApiError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { travelStatementsWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useTravelFormat } from "../booking/useTravelFormat";
import { CursorPages } from "./cursor-pages";
import { linePages, statementFailure, statementFile, statementQuery, type CommissionLine } from "./statements";

/** One of the provider's statements, with its lines. */
export function StatementLines({ actorId, statementId }: { actorId: string; statementId: string }) {
  const { t } = useTranslation("travelStatements");
  // Its sentSum takes an object with amount and currency, which statements and lines both have, so
  // the last column can use it as its render directly. An amount of "12.5" in EUR is written as
  // currency, while text that isn't a plain number is shown as sent, followed by its currency.
  const format = useTravelFormat();
  const navigate = useNavigate();
  // A failure here replaces the whole card; a failure to read the lines has its own text inside
  // it.
  const statement = useQuery(statementQuery(actorId, statementId));
  // A mutation and not a query, because the address is wanted only at the click and is asked for
  // anew each time. The button shows only with an uploadId, which is all the request gets.
  const file = useMutation({
    mutationFn: statementFile,
    // The answer is an address, and the browser is sent there. Being outside the router, it needs
    // location and not navigate.
    onSuccess: (address) => location.assign(address),
    onError: reportApiError,
  });
  const pageOf = ({ id }: CommissionLine) => `/travel-commission-statements/${statementId}/${id}`;
  // A statement without a name is titled by its number. A missing period is left out of the
  // subtitle together with the dot that would follow it.
  return (
    <LoadState of={statement} failedTitle={statement.error && t(statementFailure(statement.error))}>
      {({ id, name, periodFrom, periodTo, amount, currency, uploadId }) => (
        <Card
          title={name || t("numbered", { number: id })}
          subtitle={[periodFrom && format.dayRange(periodFrom, periodTo), format.sentSum({ amount, currency })]
            .filter(Boolean)
            .join(" · ")}
          data-walkthrough={travelStatementsWalkthrough.anchors.match}
          rightAction={
            uploadId && (
              <Button
                size="sm"
                variant="tertiary"
                startIcon={<Icon name="download" size={16} />}
                isLoading={file.isPending}
                onClick={() => file.mutate(uploadId)}
              >
                {t("download")}
              </Button>
            )
          }
        >
          <CursorPages
            {...linePages(actorId, statementId)}
            failureText={(failure) => t(statementFailure(failure))}
            labels={{ previous: t("previous"), next: t("next") }}
            isEmpty={({ rows }) => !rows.length}
            empty={<p className="tw:text-ink-soft">{t("noLines")}</p>}
          >
            {({ rows }) => (
              <DataTable
                aria-label={t("lines")}
                data={rows}
                getRowId={({ id }) => id}
                onRowClick={(line) => void navigate(pageOf(line))}
                columns={[
                  {
                    key: "reference",
                    title: t("reference"),
                    width: "minmax(200px, 3fr)",
                    // The link's text must not be empty, so a line without a reference shows its
                    // id. A real link beside the row's click also lets the page be reached by
                    // keyboard or opened in a new tab.
                    render: (line) => (
                      <NotedCell notes={line.guestName}>
                        <RowLink to={pageOf(line)}>{line.reference || line.id}</RowLink>
                      </NotedCell>
                    ),
                  },
                  {
                    key: "match",
                    title: t("matched"),
                    isMobileSummary: true,
                    // Whether a match exists decides both colour and text. Its booking reference
                    // stands below, and an unmatched line has no note.
                    render: ({ match }) => (
                      <NotedCell notes={match?.bookingRef}>
                        <Badge variant={match ? "success" : "pending"} text={t(match ? "matched" : "notMatched")} />
                      </NotedCell>
                    ),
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
        </Card>
      )}
    </LoadState>
  );
}
