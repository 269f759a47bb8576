// The terms that suppliers send, of whatever shape they are.
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { isObject, parseBinaryFlag, readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { parse } from "@/kernel/api/record";
import { Card } from "@/kit/layout/Card";
import { labelled } from "@/kit/values/labelled";
import { CancellationTimeline } from "./hotel-details";
import { HotelRate } from "./hotels";
import { useTravelFormat } from "./useTravelFormat";

/**
 * The value handed in stands at depth 0, so depth 12 is still drawn and anything deeper is left
 * out. This bounds the recursion of TermValue.
 */
const MAX_DEPTH = 12;
/**
 * One key outside this set, and an object is no money line: TermValue then walks it field by
 * field, so the extra key isn't lost.
 */
const MONEY_LINE = new Set(["amount", "currency", "description", "name", "details", "included", "feesIncludedInTotal"]);
/**
 * Under these keys a null is told as an unknown amount, since a missing sum matters to the reader.
 */
const SUMS = new Set(["amount", "cancellation_fee", "refund_amount", "cancellation_charge", "refundable_amount"]);
/** What only machines read. */
const HIDDEN = /(^|_)(id|ref|code)$/;

/**
 * Null doesn't count as empty, nor do 0 and false: TermValue must still get a null sum to call it
 * unknown.
 */
const isEmpty = (value: unknown) =>
  value === "" || value === undefined || (isObject(value) && Object.keys(value).length === 0);
/**
 * Only the tags go, the text between them stays: "<p>No <b>refund</b></p>" becomes "No refund".
 */
const withoutTags = (text: string) => text.replaceAll(/<[^>]*>/g, "");

/**
 * Tells whether an object fits on one line, such as { amount: 20, currency: "EUR", description:
 * "City tax" }. An amount of 0 passes, a null or empty one doesn't.
 */
function isMoneyLine(value: unknown): value is Record<string, unknown> {
  if (!isObject(value) || Array.isArray(value) || value.amount == null || value.amount === "") return false;
  const keys = Object.keys(value);
  // More than two keys are asked for because a bare pair of amount and currency has no label;
  // TermValue prints that pair by itself.
  return keys.includes("currency") && keys.length > 2 && keys.every((key) => MONEY_LINE.has(key));
}

function useTermTexts() {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  const money = ({ amount, currency }: Record<string, unknown>) => {
    const [sum, code] = [toFiniteNumber(amount), readText(currency) ?? ""];
    // A missing amount is called unknown, but one that can't be read as a number is shown as it
    // was sent, with its code.
    if (sum === null) return amount == null || amount === "" ? t("amountUnknown") : `${readText(amount) ?? ""} ${code}`;
    // Only a code of three letters goes to the formatter. With any other code the plain number is
    // followed by that code.
    return /^[a-z]{3}$/i.test(code) ? format.money(sum, code) : `${sum} ${code}`;
  };
  const words: Partial<Record<string, string>> = {
    policy_estimate: t("cancellationEstimate"),
    unconfirmed: t("amountUnknown"),
    RFN: t("refundable"),
    NRFN: t("nonrefundable"),
  };
  return {
    t,
    money,
    // A value is translated only if it is one of the words as a whole. Object.hasOwn keeps a text
    // like "constructor" from finding what every object inherits.
    text: (value: string) => (Object.hasOwn(words, value) ? words[value]! : withoutTags(value)),
    // A key without a translation gives an empty label, and TermValue then shows the value with no
    // heading.
    labelOf: (key: string): string => t(`termLabels.${key}`, { defaultValue: "" }),
    moneyLine(line: Record<string, unknown>): string {
      // The first of the three that has text becomes the label; the others are dropped.
      const label = [line.description, line.name, line.details].map(readText).find(Boolean);
      // `included` decides when it is there, even as false; the other key counts only where it is
      // null or missing.
      const isIncluded = line.included ?? line.feesIncludedInTotal;
      const priced = labelled(label && withoutTags(label), money(line));
      return isIncluded === true ? `${priced} · ${t("termLabels.included")}` : priced;
    },
  };
}

/** Any value of the terms, with what it holds. */
export function TermValue({ value, depth = 0 }: { value: unknown; depth?: number }): ReactNode {
  const { t, money, text, labelOf, moneyLine } = useTermTexts();
  // A null ends here, so the null sums of an object have to be dealt with by its parent, further
  // down.
  if (depth > MAX_DEPTH || value == null || value === "") return null;
  if (typeof value === "boolean") return t(value ? "termLabels.yes" : "termLabels.no");
  if (!isObject(value)) return <span className="tw:whitespace-pre-line">{text(readText(value) ?? "")}</span>;
  if (Array.isArray(value))
    return (
      <ul className="tw:flex tw:flex-col tw:gap-1">
        {value.map((each: unknown, index) => (
          <li key={index}>{isMoneyLine(each) ? moneyLine(each) : <TermValue value={each} depth={depth + 1} />}</li>
        ))}
      </ul>
    );
  const keys = Object.keys(value);
  // With exactly these two keys the object is one sum. A third key sends it on to the field by
  // field view.
  if (keys.length === 2 && "amount" in value && "currency" in value) return money(value);
  // Either flag, or both, leads to a single notice. The comparisons are strict, so a flag that is
  // missing raises none.
  const notices = [value.refund_reconciliation_pending === true, value.amounts_reported === false].filter(Boolean);
  const shown = Object.entries(value).filter(
    ([key, each]) =>
      !HIDDEN.test(key) && !["refund_reconciliation_pending", "amounts_reported"].includes(key) && !isEmpty(each),
  );
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      {notices.length > 0 && <p>{t("refundUnknown")}</p>}
      {shown.map(([key, each]) => (
        <div key={key} className="tw:empty:hidden">
          {labelOf(key) && <div className="tw:text-sm tw:text-ink-soft">{labelOf(key)}</div>}
          {each === null ? SUMS.has(key) && t("amountUnknown") : <TermValue value={each} depth={depth + 1} />}
        </div>
      ))}
    </div>
  );
}

/** A label over its text; several values one a line. */
function TermField({ label, value }: { label: string; value: unknown }) {
  // Flattening lets a single text and a list of texts take the same path; blank entries fall out
  // before the lines are joined.
  const lines = [value].flat().map((each) => withoutTags(readText(each) ?? "").trim());
  const text = lines.filter(Boolean).join("\n");
  if (!text) return null;
  return (
    <div>
      <div className="tw:text-sm tw:text-ink-soft">{label}</div>
      <p className="tw:whitespace-pre-line">{text}</p>
    </div>
  );
}

/**
 * A list under room_types is what sends terms to HotelRateTerms instead of the general view.
 */
const isHotelRates = (value: unknown): value is Record<string, unknown> =>
  isObject(value) && Array.isArray(value.room_types);

interface HotelRateTermsProps {
  value: Record<string, unknown>;
  /**
   * When false, it hides the deadlines only if there is a single rate in all rooms together.
   */
  showDeadlines: boolean;
  renderOther: (value: unknown) => ReactNode;
}

function HotelRateTerms({ value, showDeadlines, renderOther }: HotelRateTermsProps) {
  const { t } = useTranslation("organisationTravel");
  const rooms = readList(value.room_types).map(readRecord);
  // Rates are counted across all rooms: two rooms with one rate each make two, and both then show
  // their deadlines whatever showDeadlines says.
  const isOnlyRate = rooms.flatMap(({ rates }) => readList(rates)).length === 1;
  return (
    <>
      {rooms.map(({ name, rates, ...others }, room) => (
        <div
          key={room}
          className="tw:flex tw:flex-col tw:gap-3 tw:not-first:border-t tw:not-first:border-line tw:not-first:pt-3"
        >
          {readList(rates)
            .map(readRecord)
            .map((rate, index) => (
              <RateTerms
                key={index}
                room={readText(name) ?? ""}
                rate={rate}
                showDeadlines={showDeadlines || !isOnlyRate}
              />
            ))}
          {!isEmpty(others) && renderOther(others)}
        </div>
      ))}
      <TermField label={t("termLabels.terms_and_conditions")} value={value.terms_and_conditions} />
    </>
  );
}

/** Null where a rate doesn't say. The tag may stand in one of its parts. */
function isRefundable(rate: Record<string, unknown>): boolean | null {
  // The search runs over the rate's JSON, so a tag is found at any depth. The quotes make it match
  // whole strings only, not a word within a sentence.
  const tags = JSON.stringify(rate).match(/"N?RFN"/g);
  // A flag that can be read wins over the tags. Otherwise one NRFN outweighs every RFN: tags of
  // RFN and NRFN give false, RFN alone gives true, none gives null.
  return parseBinaryFlag(rate.refundable) ?? (tags && !tags.includes('"NRFN"'));
}

/**
 * Shows a rate by its own name, or the room's where it has none. The timeline gets the answer of
 * isRefundable in place of the rate's own field, so both views agree.
 */
function RateTerms({
  room,
  rate,
  showDeadlines,
}: {
  room: string;
  rate: Record<string, unknown>;
  showDeadlines: boolean;
}) {
  const { t } = useTranslation("organisationTravel");
  const refundable = isRefundable(rate);
  // Null has words of its own, so a rate that says nothing is never passed off as nonrefundable.
  const inWords = refundable === null ? "hotel.checkTerms" : refundable ? "refundable" : "nonrefundable";
  return (
    <div>
      <div className="tw:font-medium">{readText(rate.name) ?? room}</div>
      {showDeadlines ? (
        <div className="tw:mt-2">
          <CancellationTimeline offer={{ ...parse(HotelRate, { ...rate, total: {} }), refundable }} />
        </div>
      ) : (
        <div className="tw:text-sm tw:text-ink-soft">{t(inWords)}</div>
      )}
    </div>
  );
}

interface TermsPanelProps {
  value: unknown;
  title?: string;
  showHotelDeadlines?: boolean;
}

/**
 * Picks one of three views: a notice where there are no terms, HotelRateTerms for a list of rooms,
 * and TermValue for any other shape.
 */
export function TermsPanel({ value, title, showHotelDeadlines = true }: TermsPanelProps) {
  const { t } = useTranslation("organisationTravel");
  const render = (part: unknown) => <TermValue value={part} />;
  // HotelRateTerms shows these two keys itself. They are taken out here so that the rest can
  // follow below without repeating them.
  const { room_types: _rooms, terms_and_conditions: _terms, ...others } = readRecord(value);
  return (
    <Card title={title ?? t("terms")} contentClassName="tw:flex tw:flex-col tw:gap-4">
      {value == null || isEmpty(value) ? (
        <p className="tw:text-ink-soft">{t("termsUnknown")}</p>
      ) : isHotelRates(value) ? (
        <>
          <HotelRateTerms value={value} showDeadlines={showHotelDeadlines} renderOther={render} />
          {!isEmpty(others) && <div className="tw:border-t tw:border-line tw:pt-3">{render(others)}</div>}
        </>
      ) : (
        render(value)
      )}
    </Card>
  );
}
