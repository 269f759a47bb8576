/*
 * Lets a user tie one commission line to a booking in two steps. A candidate or a typed reference
 * is first sent for a preview, and the booking that comes back is held in local state and shown.
 * Only confirming that one sends the match, whose receipt is then written into the cached line.
 * The card above shows the current match, and the one below pages through earlier ones.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { labelled } from "@/kit/values/labelled";
import { patchQuery } from "@/kernel/cache/patch";
import { Form } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { travelStatementsWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { useTravelFormat } from "../booking/useTravelFormat";
import { CursorPages } from "./cursor-pages";
import {
  applyMatchReceipt,
  lineQuery,
  matchLine,
  matchPages,
  previewMatch,
  statementFailure,
  type CommissionBooking,
  type CommissionLine,
} from "./statements";

/**
 * The three ids together name the line in the reads and in the history.
 */
interface LineMatchProps {
  actorId: string;
  statementId: string;
  lineId: string;
}

/** Says which booking a line is about: one of those that may fit, or any by its reference. It is shown before it counts. */
export function LineMatch({ actorId, statementId, lineId }: LineMatchProps) {
  const { t } = useTranslation("travelStatements");
  const format = useTravelFormat();
  // Kept as a value because its key is needed again when the match receipt is written into the
  // cache.
  const query = lineQuery(actorId, statementId, lineId);
  const line = useQuery(query);
  const history = matchPages(actorId, statementId, lineId);
  // Decides what the middle card shows: with nothing held, the candidates and the form; with a
  // booking held, the question whether to match it. The two never stand side by side.
  const [previewed, setPreviewed] = useState<CommissionBooking>();
  // Texts by the status of the failed request, shared by preview and match. A 409 reads as a
  // conflict and a 422 as an invalid match; what isn't listed falls to statementFailure.
  const failure = (reason: unknown) => ({
    403: t("accessDenied"),
    409: t("conflict"),
    422: t("invalidMatch"),
    otherwise: t(statementFailure(reason)),
  });
  // Names the statement and not just this line, because a match also changes what the statement's
  // table shows for it.
  const statement = ["travel-commission-statements", actorId, statementId];

  // Asks about a booking without matching it.
  const preview = useWrite({
    // Type and reference are enough, so a candidate's button and the form can both start it. What
    // is kept is the booking from the answer, not what was typed, so the user confirms a booking
    // that was found. A failed preview leaves the choice on screen.
    write: (booking: Pick<CommissionBooking, "bookingType" | "bookingRef">) =>
      previewMatch({ statementId, lineId, booking }),
    onSuccess: setPreviewed,
    failure,
  });
  // Started only from the callout, so there is a previewed booking by then.
  const match = useWrite({
    // The attempt is handed on here, unlike in the preview, since this is the request that changes
    // something.
    write: (booking: CommissionBooking, attempt) => matchLine({ statementId, lineId, booking }, attempt),
    onSuccess(receipt) {
      // Shows the new match in the top card without waiting for the refresh. If the line is no
      // longer held, there is nothing to patch and the cache is left as it is.
      patchQuery<CommissionLine>(query.queryKey, (held) => held && applyMatchReceipt(held, receipt));
      // Closes the callout, so the same booking can't be confirmed again from it and the choice is
      // back. "Choose another" does the same without a request.
      setPreviewed(undefined);
    },
    refreshes: { queryKey: statement },
    success: t("matchDone"),
    failure,
  });

  // The translation gets two keys and takes the first that exists, so a type without a text of its
  // own falls back to the general word for a booking type. For a hotel with reference AB12 the
  // result is the word for hotel followed by "AB12". Candidates, previews, matches and history
  // rows share it.
  const nameOf = ({ bookingType, bookingRef }: Pick<CommissionBooking, "bookingType" | "bookingRef">) =>
    `${t([bookingType, "bookingType"])} ${bookingRef}`;

  // The contents are drawn from the loaded line, so nothing can be previewed or matched before it
  // is there. A line without a reference takes its id as title, and a missing guest name drops out
  // along with its separator. Having no candidates isn't the end: the form below them takes any
  // reference.
  return (
    <LoadState of={line} failedTitle={line.error && t(statementFailure(line.error))}>
      {({ reference, guestName, amount, currency, match: current, candidates }) => (
        <>
          <Card
            title={reference || lineId}
            subtitle={[guestName, format.sentSum({ amount, currency })].filter(Boolean).join(" · ")}
          >
            {current ? (
              <NotedCell notes={[current.eventName, current.guestName]}>
                {labelled(t("matched"), nameOf(current))}
              </NotedCell>
            ) : (
              t("notMatched")
            )}
          </Card>
          <Card title={t("reviewBooking")} data-walkthrough={travelStatementsWalkthrough.anchors.match}>
            {previewed ? (
              <Callout iconName="info">
                <p>{t("previewIntro")}</p>
                <NotedCell notes={[previewed.eventName, previewed.guestName]}>
                  <strong>{nameOf(previewed)}</strong>
                </NotedCell>
                <div className="tw:flex tw:gap-2">
                  <Button data-confirms isLoading={match.isPending} onClick={() => match.start(previewed)}>
                    {t("match")}
                  </Button>
                  <Button variant="tertiary" onClick={() => setPreviewed(undefined)}>
                    {t("chooseAnother")}
                  </Button>
                </div>
              </Callout>
            ) : (
              <div className="tw:flex tw:flex-col tw:gap-6">
                <Part title={t("candidates")}>
                  {candidates.length ? (
                    <RecordList>
                      {candidates.map((booking) => (
                        <RecordRow
                          key={booking.bookingRef}
                          title={nameOf(booking)}
                          notes={[booking.eventName, booking.guestName]}
                        >
                          <Button
                            size="sm"
                            variant="tertiary"
                            aria-label={labelled(t("preview"), nameOf(booking))}
                            disabled={preview.isPending}
                            onClick={() => preview.start(booking)}
                          >
                            {t("preview")}
                          </Button>
                        </RecordRow>
                      ))}
                    </RecordList>
                  ) : (
                    <p className="tw:text-ink-soft">{t("noCandidates")}</p>
                  )}
                </Part>
                <Form
                  draftName={false}
                  initialValues={{ bookingType: "hotel", bookingRef: "" }}
                  onSubmit={async (booking) => void (await preview(booking))}
                >
                  <FieldRow>
                    <SelectField
                      name="bookingType"
                      label={t("bookingType")}
                      options={(["hotel", "flight"] as const).map((value) => ({ value, label: t(value) }))}
                    />
                    <TextField name="bookingRef" label={t("bookingRef")} required={t("bookingRefRequired")} />
                  </FieldRow>
                  <Button type="submit" variant="tertiary" fitContent isLoading={preview.isPending}>
                    {t("preview")}
                  </Button>
                </Form>
              </div>
            )}
          </Card>
          <Card title={t("history")}>
            <CursorPages
              {...history}
              failureText={(reason) => t(statementFailure(reason))}
              labels={{ previous: t("previous"), next: t("next") }}
              isEmpty={({ rows }) => !rows.length}
              empty={<p className="tw:text-ink-soft">{t("noHistory")}</p>}
            >
              {({ rows }) => (
                <RecordList>
                  {rows.map((each) => (
                    <RecordRow
                      key={each.sequence}
                      title={nameOf(each)}
                      notes={[
                        format.moment(each.matchedAt),
                        each.matchedByName && t("matchedBy", { name: each.matchedByName }),
                      ]}
                    />
                  ))}
                </RecordList>
              )}
            </CursorPages>
          </Card>
        </>
      )}
    </LoadState>
  );
}
