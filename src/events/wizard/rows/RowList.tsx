/*
 * Draws the card for one kind of row, with an add button, a text for an empty list, and a line for
 * each row with its price, quantity and actions. It keeps no state: edits, removals and changes of
 * daily entry go to the parent through the callbacks, and the outcome comes back as new rows.
 * Whether a row is saved, and what it still lacks, is worked out again at each render. PriceCell
 * reads the booking fee type from the wizard's form by itself.
 */
import { useTranslation } from "react-i18next";
import { outlastsFirstDay } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Icon } from "@/kit/icons/Icon";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { labelled } from "@/kit/values/labelled";
import { readCount } from "@/tickets/form/figures";
import type { TicketFormContext } from "@/tickets/form/ticket-form-context";
import { useTypeTerms } from "@/tickets/useTypeTerms";
import type { RowKind } from "../templates/template";
import { useWizardFields } from "../wizard-form";
import { ticketKindOf, unfinishedReason } from "./row-checks";
import { formatRowPrice, rowName } from "./row-texts";
import { entriesADay, figuresOf, isSaved, isTicketRow, type TicketRow, type WizardRow } from "./rows";

/**
 * Keyed by row kind, as the wizard.rows texts are: a further kind needs an entry here and its own
 * title, add and empty texts.
 */
const LOOKS = {
  tickets: { icon: "ticket", anchor: "wizard-tickets-types" },
  tables: { icon: "users", anchor: "wizard-tickets-tables" },
  addons: { icon: "basket", anchor: "wizard-tickets-addons" },
} as const;

interface Props {
  kind: RowKind;
  rows: WizardRow[];
  context: TicketFormContext;
  /**
   * Called without a row to add one, and with a row to change it.
   */
  onEdit: (row?: WizardRow) => void;
  onRemove: (row: WizardRow) => void;
  /**
   * isEachDay is the state that the checkbox has just been given, not the one it had.
   */
  onEntry: (row: TicketRow, isEachDay: boolean) => void;
}

export function RowList({ kind, rows, context, onEdit, onRemove, onEntry }: Props) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const termsOf = useTypeTerms();
  const { values } = useWizardFields();
  const { eventId } = values;
  const isForSeveralDays = outlastsFirstDay(values);
  const title = t(`wizard.rows.${kind}.title`);
  // Without a rule for each day the label falls back on the guests of one ticket, then on 1. A
  // table for 6 so offers 6 entries a day while its box is still unticked.
  const perDay = (row: TicketRow) =>
    t("eventTickets.details.perDay", { count: entriesADay(row) ?? readCount(row.maxGuests) ?? 1 });
  // Sale dates go into the notes only if the row is set to display them. On an event of several
  // days the scan rules stay out, as the checkbox under the notes shows the daily entry there. The
  // guest figures are typed text in the row, hence readCount.
  const notesOf = ({ displaySaleDates, salesStart, salesEnd, ticketRules, ...row }: TicketRow) =>
    termsOf(
      {
        ...(displaySaleDates && { salesStart, salesEnd }),
        flagAlwaysAvailable: row.flagAlwaysAvailable,
        ticketScanRules: isForSeveralDays ? [] : ticketRules.ticket_scan_rules,
        minGuests: readCount(row.minGuests),
        maxGuests: readCount(row.maxGuests),
      },
      ticketKindOf(kind),
    );

  return (
    <Card
      title={title}
      aria-label={title}
      icon={<Icon name={LOOKS[kind].icon} />}
      data-walkthrough={LOOKS[kind].anchor}
      rightAction={
        <Button variant="tertiary" size="sm" startIcon={<Icon name="plus" />} onClick={() => onEdit()}>
          {t(`wizard.rows.${kind}.add`)}
        </Button>
      }
    >
      {rows.length === 0 && <p className="tw:text-ink-soft">{t(`wizard.rows.${kind}.empty`)}</p>}
      <ul>
        {rows.map((row) => {
          const [name, { quantity }] = [rowName(row, format), figuresOf(row)];
          // A saved row isn't checked again. For any other the key names the first thing its form
          // would refuse, and the text becomes a button that opens that form. The badge gives way
          // to it, so a row never shows both.
          const reasonKey = isSaved(row) ? undefined : unfinishedReason(row, kind, context);
          const reason = reasonKey && t(reasonKey);
          const notes = isTicketRow(row) ? notesOf(row) : [];
          // Only add-ons can be unlimited or come in variants. Those with variants leave the
          // quantity cell empty, whatever their own stock says.
          const isUnlimited = !isTicketRow(row) && row.stockUnlimited;
          const hasSizes = !isTicketRow(row) && row.hasVariant;
          return (
            <li
              key={row.requestKey}
              className="tw:grid tw:grid-cols-[1fr_1fr_auto] tw:items-center tw:gap-x-3 tw:gap-y-1 tw:border-t tw:border-line tw:py-2.5 tw:last:pb-0 tw:sm:grid-cols-[1fr_120px_96px_auto]"
            >
              <div className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-x-2 tw:max-sm:col-span-3">
                <span className="tw:font-medium tw:wrap-anywhere">{name}</span>
                {reason && (
                  <Button
                    variant="transparent"
                    size="fit-compact"
                    className="tw:text-caution tw:underline"
                    aria-label={t("wizard.tickets.finishRowAria", { name, reason })}
                    onClick={() => onEdit(row)}
                  >
                    {reason}
                  </Button>
                )}
                {eventId && !reason && (
                  <Badge
                    size="small"
                    variant={isSaved(row) ? "success" : "pending"}
                    text={t(isSaved(row) ? "wizard.tickets.saved" : "wizard.tickets.notSaved")}
                  />
                )}
                {notes.length > 0 && (
                  <span className="tw:w-full tw:text-xs tw:text-ink-faint">{notes.join(" · ")}</span>
                )}
                {isForSeveralDays && isTicketRow(row) && (
                  <TwCheckbox
                    className="tw:w-full tw:items-center tw:text-xs"
                    label={perDay(row)}
                    aria-label={labelled(perDay(row), name)}
                    checked={!!entriesADay(row)}
                    onChange={({ target }) => onEntry(row, target.checked)}
                  />
                )}
              </div>
              <PriceCell row={row} currency={context.currencyCode} />
              <span className="tw:text-ink-soft tw:tabular-nums tw:sm:text-right">
                {!hasSizes &&
                  (isUnlimited ? t("wizard.rows.unlimited") : quantity && `× ${format.number(Number(quantity))}`)}
              </span>
              <div className="tw:flex tw:gap-1">
                <Button
                  variant="ghost"
                  size="icon"
                  aria-label={t("wizard.rows.edit", { name })}
                  startIcon={<Icon name="edit" />}
                  onClick={() => onEdit(row)}
                />
                <Button
                  variant="ghost"
                  size="icon"
                  aria-label={t("wizard.rows.remove", { name })}
                  startIcon={<Icon name="trash" />}
                  onClick={() => onRemove(row)}
                />
              </div>
            </li>
          );
        })}
      </ul>
    </Card>
  );
}

/** The face value, and under it what a buyer pays. A fee that is added is known only once the row is saved. */
function PriceCell({ row, currency }: { row: WizardRow; currency: string }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const isAbsorbed = useWizardFields().values.bookingFeeType === "absorbed";
  const { price } = figuresOf(row);
  // A price still blank shows a dash, while "0" is a text with content and shows as free. Without
  // that difference an unfinished row would look like a free one.
  if (!Number(price)) return <span className="tw:sm:text-right">{price ? t("wizard.rows.free") : "–"}</span>;

  // Saved rows carry the price with the fee under different names: price on a ticket, whose face
  // value is a field of its own, and finalPrice on an add-on.
  const withFee = isSaved(row) && (isTicketRow(row) ? row.price : row.finalPrice);
  // A saved ticket of face value 10 and price 11 shows 10, and under it 11 with the fees in it.
  // Before it is saved the lower line repeats 10 and says that fees are added. If the organiser
  // absorbs the fee, the buyer pays the face value, so the lower line shows 10 as well, as a price
  // with fees.
  const paid = formatRowPrice((!isAbsorbed && withFee) || price, currency, format);
  return (
    <span className="tw:flex tw:flex-col tw:tabular-nums tw:sm:text-right">
      <span className="tw:font-medium">{formatRowPrice(price, currency, format)}</span>
      <span className="tw:text-xs tw:text-ink-faint">
        {t(isAbsorbed || withFee ? "wizard.tickets.withFees" : "wizard.tickets.plusFees", { price: paid })}
      </span>
    </span>
  );
}
