/*
 * Shows one record of a trader's takings and takes it through acceptance, questions and the
 * invoice for the share. The drawer loads the record by id, then the inner component works out
 * which trader it belongs to, because documents, earlier records and the amount to invoice all
 * depend on that. Accepting and invoicing ask for confirmation first, while a question to the
 * trader opens a form. The automatic reading of the reports is shown beside the declared figures
 * for comparison and doesn't change them.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList } from "@/kit/display/RecordList";
import { TextAreaField, ToggleField } from "@/kit/form/fields";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { NotedCell } from "@/kit/table/NotedCell";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { TraderDocumentButton } from "./TraderDocumentButton";
import { onlyTraderNamed, traders, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { shareToInvoice, takingsOfTraderQuery, takingsQuery, useTakingsActions, type TraderTakings } from "./takings";

interface TakingsDrawerProps {
  eventId: string;
  takingsId: string;
  /** The trader from whose own drawer they were opened. */
  openedFrom?: Pick<Trader, "id">;
  canManage: boolean;
  onClose: () => void;
}

/** Read by its id, the record stays in sight when a decision takes it off the list behind. */
export function TakingsDrawer({ eventId, takingsId, onClose, ...shown }: TakingsDrawerProps) {
  const { t } = useTraderLabels();
  // The title falls back to a general one until the record, and with it the business name, has
  // arrived.
  const takings = useQuery(takingsQuery(eventId, takingsId));
  return (
    <Drawer
      open
      isBodyTabStop
      title={takings.data?.businessName ?? t("takings.title")}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
    >
      <LoadState of={takings}>{(record) => <Takings {...shown} eventId={eventId} takings={record} />}</LoadState>
    </Drawer>
  );
}

interface TakingsProps extends Pick<TakingsDrawerProps, "eventId" | "openedFrom" | "canManage"> {
  takings: TraderTakings;
}

function Takings({ eventId, openedFrom, takings, canManage }: TakingsProps) {
  const { t, money, instant, takingsStatus } = useTraderLabels();
  const { accept, query, readAgain, raiseInvoice } = useTakingsActions(eventId);
  // `dialog` is rendered at the end of the output. Without it the question would have nowhere to
  // appear, and `ask` would wait for an answer nobody can give.
  const { confirm, dialog } = useConfirm();
  const [isAsking, setAsking] = useState(false);
  const { businessName: name, status, currency, grossCents, feeCents, invoiceId, evidence, byName, source } = takings;
  const gross = money(grossCents, currency);
  // The share can be charged in another currency than the sales were made in, so it mustn't be
  // formatted with the currency of the gross. That one is used just where no fee currency is set.
  const shareMoney = (cents: number | null) => money(cents, takings.feeCurrency ?? currency);
  const { rows } = useCollection(traders);
  // The record's own trader id comes first, then the trader whose drawer led here, and last a
  // trader found by business name. The order matters, since a name is the weakest evidence of the
  // three.
  const traderId = takings.salesVendorId ?? openedFrom?.id ?? onlyTraderNamed(name, rows)?.id;
  // An id alone isn't enough for invoicing: the trader has to be in the loaded collection, as the
  // invoices are read from there.
  const trader = rows.find(({ id }) => id === traderId);
  // The empty id just fills the key while there is no trader. `enabled` keeps the query from being
  // sent in that case.
  const declared = useQuery({ ...takingsOfTraderQuery(eventId, traderId ?? ""), enabled: !!trader });
  // Stays 0 while the trader is unknown or the other takings are loading, so neither the invoice
  // button nor the warning shows too early. Above 0 there is something left to invoice. Below 0
  // more was invoiced than is due: -1500 is shown as 1500 cents too much.
  const toInvoice = trader && !declared.isPending ? shareToInvoice(takings, trader.invoices, declared.data ?? []) : 0;
  // Accepting and asking are offered in these two states alone, so a record can still be accepted
  // after a question was sent.
  const isOpen = status === "submitted" || status === "queried";
  // Replaced records that were created no later than this one. The record itself is left out,
  // because it may be superseded too when an old one is opened, and newer ones aren't listed as
  // sent before it.
  const sentBefore = (declared.data ?? []).filter(
    (each) => each.status === "superseded" && each.id !== takings.id && each.createdAt <= takings.createdAt,
  );

  // Puts the question and runs `go` after a yes. A no ends it without any change. `go` isn't
  // awaited, as progress shows through the pending state of the action's own button.
  async function ask(question: "accept" | "invoice", go: () => void): Promise<void> {
    // Built before the wait, so the amount in the question is the one on screen at the click: the
    // gross for accepting, the open share for invoicing.
    const request = {
      title: t(`takings.${question}.title`, { name }),
      message: t(`takings.${question}.body`, { amount: question === "accept" ? gross : shareMoney(toInvoice) }),
      confirmLabel: t(question === "accept" ? "takings.actions.accept" : "takings.actions.raiseInvoice"),
    };
    if (await confirm(request)) go();
  }

  // The share is tested against null, so a share of 0 is still listed. Card and cash fall back to
  // undefined when formatting yields nothing, which leaves the empty display to the list item.
  // Reports can be read again unless a reading is already running.
  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} text={takingsStatus(status)} />
        <span className="tw:text-sm tw:text-ink-soft">
          {t("takings.drawer.sent", {
            who: byName ?? t([`takings.source.${source}`, "takings.source.trader"]),
            when: instant(takings.createdAt),
          })}
        </span>
      </div>
      {canManage && (
        <div className="tw:-mt-3 tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
          {isOpen && (
            <>
              <Button
                size="sm"
                data-confirms
                isLoading={accept.isPending}
                onClick={() => void ask("accept", () => accept.start(takings))}
              >
                {t("takings.actions.accept")}
              </Button>
              <Button size="sm" variant="tertiary" onClick={() => setAsking(true)}>
                {t("takings.actions.query")}
              </Button>
            </>
          )}
          {status === "accepted" && toInvoice > 0 && !invoiceId && (
            <Button
              size="sm"
              data-confirms
              isLoading={raiseInvoice.isPending}
              onClick={() => void ask("invoice", () => raiseInvoice.start(takings))}
            >
              {t("takings.actions.raiseInvoice")}
            </Button>
          )}
        </div>
      )}
      <DefinitionList>
        <DefinitionItem label={t("takings.fields.gross")}>{gross}</DefinitionItem>
        <DefinitionItem label={t("takings.fields.card")}>
          {money(takings.cardCents, currency) || undefined}
        </DefinitionItem>
        <DefinitionItem label={t("takings.fields.cash")}>
          {money(takings.cashCents, currency) || undefined}
        </DefinitionItem>
        {feeCents !== null && <DefinitionItem label={t("takings.fields.share")}>{shareMoney(feeCents)}</DefinitionItem>}
      </DefinitionList>
      {invoiceId && <p>{t("takings.drawer.invoiced")}</p>}
      {status === "accepted" && toInvoice < 0 && (
        <Callout iconName="warning">{t("takings.drawer.invoicedMore", { amount: shareMoney(-toInvoice) })}</Callout>
      )}
      {takings.note && <p className="tw:wrap-anywhere">{t("takings.drawer.note", { note: takings.note })}</p>}
      {takings.queryNote && (
        <p className="tw:wrap-anywhere">{t("takings.drawer.queried", { note: takings.queryNote })}</p>
      )}
      <Part title={t("takings.drawer.reports")} className="tw:items-start">
        <Reports {...{ eventId, traderId, evidence }} />
        {!evidence.length && <p className="tw:text-ink-soft">{t("takings.drawer.noReports")}</p>}
      </Part>
      {evidence.length > 0 && (
        <Part title={t("takings.drawer.orinRead")} className="tw:items-start">
          <OrinsReading takings={takings} />
          <p className="tw:text-sm tw:text-ink-soft">{t("takings.drawer.youDecide")}</p>
          {canManage && takings.reading?.state !== "reading" && (
            <Button
              size="sm"
              variant="tertiary"
              data-confirms
              isLoading={readAgain.isPending}
              onClick={() => readAgain.start(takings)}
            >
              {t("takings.actions.readAgain")}
            </Button>
          )}
        </Part>
      )}
      {sentBefore.length > 0 && (
        <Part title={t("takings.drawer.sentBefore")}>
          <RecordList>
            {sentBefore.map((each) => (
              <li key={each.id} className="tw:flex tw:flex-col tw:items-start tw:gap-2 tw:py-2.5">
                <NotedCell notes={instant(each.createdAt)}>{money(each.grossCents, each.currency)}</NotedCell>
                <Reports {...{ eventId, traderId }} evidence={each.evidence} />
                <OrinsReading takings={each} />
                {each.queryNote && (
                  <p className="tw:wrap-anywhere">{t("takings.drawer.queried", { note: each.queryNote })}</p>
                )}
              </li>
            ))}
          </RecordList>
        </Part>
      )}
      {isAsking && (
        <QueryTakingsDialog
          name={name}
          restsOn={[status, gross]}
          onSend={(note, notify) => query({ takings, note, notify })}
          onClose={() => setAsking(false)}
        />
      )}
      {dialog}
    </>
  );
}

interface ReportsProps extends Pick<TraderTakings, "evidence"> {
  eventId: string;
  traderId: string | undefined;
}

/**
 * A file can be opened when both the trader and the file's id are known. Otherwise its name is
 * shown as plain text, keyed by position because there may be no id to use.
 */
const Reports = ({ eventId, traderId, evidence }: ReportsProps) =>
  evidence.map(({ id, filename }, place) =>
    traderId && id ? (
      <TraderDocumentButton key={id} {...{ eventId, traderId, id }} kind="takings" label={filename} />
    ) : (
      <span key={place}>{filename}</span>
    ),
  );

function OrinsReading({ takings: { reading, grossCents, currency } }: { takings: TraderTakings }) {
  const { t, money, day } = useTraderLabels();
  // Takings whose reports were never read have nothing to show, not even a badge.
  if (!reading) return null;
  const { state, totalCents, from, to } = reading;
  // Without a total the gross stands in for it, so the difference is 0 and no comparison is made.
  // A total of 125000 against a declared 120000 gives 5000 and the "more" text; 110000 gives
  // -10000, shown as 10000 with the "less" text.
  const difference = (totalCents ?? grossCents) - grossCents;
  const total =
    totalCents === null
      ? t("takings.drawer.readNoTotal")
      : t("takings.drawer.readTotal", { amount: money(totalCents, currency) });
  // A failed reading replaces the sentence about the total. Parts that don't apply are falsy, and
  // the period is mentioned just when both its ends are known.
  const said = [
    state === "failed" ? t("takings.drawer.readFailed") : total,
    difference !== 0 &&
      t(difference > 0 ? "takings.drawer.readMore" : "takings.drawer.readLess", {
        amount: money(Math.abs(difference), currency),
      }),
    from && to && t("takings.drawer.readDates", { from: day(from), to: day(to) }),
  ];
  // While the reading is still running the badge stands alone, as there are no results to put into
  // words yet.
  return (
    <>
      <StatusBadge status={state} texts="eventTraders:takings.reading" exceptions={{ failed: "silver" }} />
      {state !== "reading" && <p>{sentences(...said)}</p>}
    </>
  );
}

interface QueryTakingsDialogProps {
  name: string;
  /** What is asked about. */
  restsOn: unknown;
  /**
   * Receives the trimmed note. Its promise is returned to the form, so that the submit lasts as
   * long as the request.
   */
  onSend: (note: string, notify: boolean) => Promise<unknown>;
  onClose: () => void;
}

function QueryTakingsDialog({ name, restsOn, onSend, onClose }: QueryTakingsDialogProps) {
  const { t } = useTraderLabels();
  // A note of nothing but spaces counts as empty and keeps the button disabled, and the same
  // trimming is applied again on sending. The caller passes status and gross as `restsOn`, since
  // the question is about exactly these.
  return (
    <FormDialog
      title={t("takings.query.title", { name })}
      submitLabel={t("takings.query.send")}
      initialValues={{ note: "", notify: true }}
      restsOn={restsOn}
      isSubmitDisabled={({ note }) => !note.trim()}
      onSubmit={({ note, notify }) => onSend(note.trim(), notify)}
      onClose={onClose}
    >
      <TextAreaField name="note" label={t("takings.query.note")} rows={3} maxLength={1000} isFirst />
      <ToggleField name="notify" label={t("takings.query.notify")} />
    </FormDialog>
  );
}
