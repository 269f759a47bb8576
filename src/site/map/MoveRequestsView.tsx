/*
 * Lists the requests of traders to change pitch and lets an editor answer the open ones. A click
 * on a row's button stores the request and the kind of answer in the list's state, and that state
 * mounts the dialog; closing the dialog clears it. The dialog submits through either the approving
 * or the declining action. When a move is refused because of the placement, the findings are kept
 * in the dialog's own state and shown under the fields, so the editor can pick another pitch
 * without starting again.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { failureCode } from "@/kernel/api/failures";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { CheckboxField, SelectField, TextAreaField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sitePlanWalkthrough } from "@/kit/walkthrough/definitions/site";
import { isPitch } from "../pitches";
import type { SiteMapData } from "../site-map";
import { refusedFindings, sitePlanQueries, useSiteMapActions, type MoveRequest } from "./site-plan";
import { describeSitePlanFinding, useSitePlanContext, type SitePlanLabelContext } from "./site-plan-texts";

interface MoveRequestsViewProps {
  eventId: string;
  data: SiteMapData;
  canEdit: boolean;
}

/**
 * Both buttons of a row lead to the same dialog, and isMove tells them apart: true asks for a
 * pitch and approves, false declines. One value holds request and choice together, so the dialog
 * can't open with one of them missing.
 */
interface OpenAnswer {
  move: MoveRequest;
  isMove: boolean;
}

/** Traders who want another pitch. */
export function MoveRequestsView({ eventId, data, canEdit }: MoveRequestsViewProps) {
  const moves = useQuery(sitePlanQueries(eventId).moves);
  // The same context labels the rows here and is handed down to the dialog, where it also words
  // the findings of a refusal.
  const context = useSitePlanContext(data, {});
  const { t, format } = context;
  // Undefined means that no dialog is open. The dialog unmounts when this is cleared, so its
  // findings from one request don't carry over to the next.
  const [answer, setAnswer] = useState<OpenAnswer>();

  return (
    <Card
      title={t("moves.title")}
      subtitle={t("walkthrough.moves.body")}
      data-walkthrough={sitePlanWalkthrough.anchors.moves}
    >
      <LoadState of={moves} isEmpty={(all) => !all.length} empty={<EmptyState title={t("moves.empty")} />}>
        {(all) => (
          <RecordList>
            {all.map((move) => (
              <RecordRow
                key={move.id}
                isStacked
                title={move.traderName}
                notes={[
                  move.reason ? <span className="tw:text-ink">{move.reason}</span> : null,
                  [move.pitchName, format.relative(move.createdAt), move.note].filter(Boolean).join(" · "),
                ]}
              >
                {move.status !== "open" && (
                  <StatusBadge status={move.status} texts="eventSitePlan:moves.states" size="small" />
                )}
                {canEdit && move.status === "open" && (
                  <>
                    <Button size="sm" variant="tertiary" onClick={() => setAnswer({ move, isMove: true })}>
                      {t("moves.move")}
                    </Button>
                    <Button size="sm" variant="ghost" onClick={() => setAnswer({ move, isMove: false })}>
                      {t("moves.decline")}
                    </Button>
                  </>
                )}
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
      {answer && <AnswerDialog {...answer} {...{ eventId, data, context }} onClose={() => setAnswer(undefined)} />}
    </Card>
  );
}

interface AnswerDialogProps extends OpenAnswer {
  eventId: string;
  data: SiteMapData;
  context: SitePlanLabelContext;
  onClose: () => void;
}

function AnswerDialog({ eventId, move, isMove, data, context, onClose }: AnswerDialogProps) {
  const { t } = context;
  const { approveMove, declineMove } = useSiteMapActions(eventId);
  // Holds the findings of the last refused attempt together with the trader names needed to word
  // them. They stay visible while another attempt runs, until a further failure replaces or clears
  // them.
  const [refused, setRefused] = useState<ReturnType<typeof refusedFindings>>();
  // Pitches that can be offered: items that count as a pitch and have no trader on them. With
  // pitches A (taken) and B (empty) and a stage C, the select lists B alone.
  const free = data.items.filter((place) => isPitch(place) && !place.salesVendorId);

  // Takes mapItemId out of the form values, so that answer carries just the note and the notify
  // flag. A decline has no pitch field and its mapItemId stays blank, which is why it isn't passed
  // on.
  async function send({ mapItemId, ...answer }: { mapItemId: string; note: string; notify: boolean }): Promise<void> {
    if (!isMove) return void (await declineMove({ move, ...answer }));
    try {
      await approveMove({ move, mapItemId, ...answer });
    } catch (failure) {
      // Any other failure code clears the findings, since those of an earlier attempt would no
      // longer explain what went wrong. The failure is then thrown again so that the form's submit
      // promise rejects; swallowing it here would make a refused move look like a finished one.
      setRefused(failureCode(failure) === "placement_refused" ? refusedFindings(failure) : undefined);
      throw failure;
    }
  }

  return (
    <FormDialog
      title={t(isMove ? "place.title" : "moves.declineTitle", { name: move.traderName })}
      submitLabel={t(isMove ? "place.confirm" : "moves.decline")}
      initialValues={{ mapItemId: "", note: "", notify: true }}
      onSubmit={send}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{move.reason}</p>
      {isMove && (
        <SelectField
          name="mapItemId"
          label={t("place.pitch")}
          required
          isSearchable
          options={free.map(({ id, name }) => ({ value: id, label: name }))}
        />
      )}
      <TextAreaField name="note" label={t("moves.note")} />
      <CheckboxField name="notify" label={t("moves.notify")} />
      {refused && refused.findings.length > 0 && (
        <Callout iconName="error-circle" role="alert">
          {refused.findings.map((finding, place) => (
            <span key={place}>{describeSitePlanFinding(finding, { ...context, names: refused.traders })}</span>
          ))}
        </Callout>
      )}
    </FormDialog>
  );
}
