/*
 * Shows one settlement in a drawer, with its totals and grouped lines, and lets a wrong line be
 * reversed. The drawer loads the settlement and offers links and printing; the sheet then looks up
 * the other settlements of the same event, to tell whether this one is replaced or has lost
 * earlier corrections. That also decides which lines get a button. Pressing it puts the line into
 * the sheet's state, which opens the dialog that sends the reversal.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Link } from "react-router";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useFormat } from "@/kernel/format/useFormat";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Drawer } from "@/kit/dialogs/Drawer";
import { TextAreaField } from "@/kit/form/fields";
import { Icon } from "@/kit/icons/Icon";
import { NamedItem } from "@/kit/layout/NamedItem";
import { Part } from "@/kit/layout/Part";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { noted } from "@/kit/values/sentences";
import { sectionAddress } from "@/workspace/sections";
import type { SettlementLine, VenueSettlement } from "../work/records";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import {
  eventSettlementsQuery,
  hasRightAmount,
  leftUncorrected,
  lineGroups,
  reversedIds,
  reverseLine,
  settlementQuery,
  sharesOf,
  type Reversal,
} from "./settlements";
import { useSettlementTexts } from "./useSettlementTexts";

/**
 * The id alone decides what is loaded. Title, footer and print page wait for the data on their
 * own, while LoadState covers the body.
 */
export function SettlementDrawer({ settlementId, onClose }: { settlementId: string; onClose: () => void }) {
  const settlement = useQuery(settlementQuery(useVenueWork().brandId, settlementId));
  // The print page is mounted only while this is set and the data is there. Its text keeps its
  // line breaks, and a tab moves on to the next stop of 100 mm, which lines up what follows it.
  const [isPrinting, setPrinting] = useState(false);
  const { data } = settlement;
  // The event isn't known until the settlement has loaded, so the texts are first asked for
  // without one.
  const { t, titleOf, plainText } = useSettlementTexts(data?.eventId);
  const { day } = useFormat();
  return (
    <Drawer
      open
      isBodyTabStop
      title={data?.eventName ?? t("settlements.title")}
      panelClassName="tw:w-[640px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        data && (
          <>
            <SecondaryActions
              actions={[
                data.eventId && { label: t("settlements.openSales"), to: `/event/${data.eventId}/performance` },
                data.eventId && {
                  label: t("settlements.openPayments"),
                  to: sectionAddress(data.eventId, "contracts", { view: "payments" }),
                },
              ]}
            />
            <Button variant="tertiary" startIcon={<Icon name="printer" />} onClick={() => setPrinting(true)}>
              {t("settlements.print")}
            </Button>
          </>
        )
      }
    >
      <LoadState of={settlement} failedTitle={t("errors.load")}>
        {(loaded) => <SettlementSheet settlement={loaded} />}
      </LoadState>
      {isPrinting && data && (
        <PrintDialog
          title={t("settlements.print")}
          page={
            <main style={{ padding: "14mm", color: "#000" }}>
              <h1 style={{ fontSize: 18, fontWeight: 600 }}>{titleOf(data)}</h1>
              <p style={{ fontSize: 14 }}>
                {[
                  day(data.eventDate, { fallback: "" }),
                  labelled(t("settlements.columns.settled"), day(data.createdAt)),
                ]
                  .filter(Boolean)
                  .join(" · ")}
              </p>
              <pre
                style={{
                  fontSize: 14,
                  lineHeight: 1.5,
                  fontFamily: "inherit",
                  whiteSpace: "pre-wrap",
                  tabSize: "100mm",
                }}
              >
                {plainText(data)}
              </pre>
            </main>
          }
          onClose={() => setPrinting(false)}
        />
      )}
    </Drawer>
  );
}

/**
 * Gets a loaded settlement, so its lines and totals can be read without checks.
 */
function SettlementSheet({ settlement }: { settlement: VenueSettlement }) {
  const { t, money, dealSummary } = useSettlementTexts();
  const { moment } = useFormat();
  const { brandId, canEdit } = useVenueWork();
  // The line itself and not just a flag, as the dialog needs to know what it reverses; undefined
  // keeps it closed.
  const [wrong, setWrong] = useState<SettlementLine>();
  const { eventId, lines, totals, performerName, versionNo } = settlement;
  // While this is undefined, neither a newer nor an earlier settlement is known, and no notice is
  // shown.
  const all = useQuery(eventSettlementsQuery(brandId, eventId)).data;
  // All who played count each time that a show is settled, whichever offer was chosen.
  const newer = all?.find((other) => other.versionNo > versionNo);
  // Exactly the version before: version 3 is compared with 2, not with 1, and the first one finds
  // nothing to compare with.
  const earlier = all?.find((other) => other.versionNo === versionNo - 1);
  // Worked out once from all lines, as a line doesn't say itself that another one reverses it.
  const reversed = reversedIds(lines);
  return (
    <>
      <p className="tw:text-ink-soft">
        {[performerName, dealSummary(settlement), t("settlements.version", { version: versionNo })]
          .filter(Boolean)
          .join(" · ")}
      </p>
      {newer && (
        <Callout iconName="warning">
          <p>{t("settlements.replaced", { version: newer.versionNo })}</p>
          <Link to={`?settlement=${newer.id}`}>{t("settlements.open")}</Link>
        </Callout>
      )}
      {!newer && earlier && <UncorrectedNotice settlement={settlement} earlierId={earlier.id} />}
      <dl className="tw:flex tw:flex-wrap tw:gap-x-8 tw:gap-y-2">
        {Object.entries(totals).map(([currency, { resultCents }]) => (
          <div key={currency}>
            <dt className="tw:text-sm tw:text-ink-soft">{noted(t("settlements.totals.result"), currency)}</dt>
            <dd className="tw:text-2xl tw:font-semibold tw:tabular-nums">{money(resultCents, currency)}</dd>
          </div>
        ))}
      </dl>
      {!newer && (
        <p className="tw:text-sm tw:text-ink-soft">{t("settlements.asOf", { time: moment(settlement.createdAt) })}</p>
      )}
      {lineGroups(lines).map((group) => (
        <Part title={t(`settlements.kinds.${group.kind}.group`)} key={group.kind}>
          <ul className="tw:divide-y tw:divide-line">
            {group.lines.map((line) => {
              // Only changes how the line looks: it stays in the list, struck through, beside the
              // one that reverses it.
              const isReversed = reversed.has(line.id);
              // All four have to hold: the user may edit, this is the version that counts, the
              // line isn't reversed yet, and its amount hasn't been put right already. Otherwise
              // the line gets no handler and so no button.
              const mayReverse = canEdit && !newer && !isReversed && !hasRightAmount(lines, line);
              return (
                <Line
                  key={line.id}
                  line={line}
                  eventId={eventId}
                  isReversed={isReversed}
                  onReverse={mayReverse ? () => setWrong(line) : undefined}
                />
              );
            })}
          </ul>
        </Part>
      ))}
      {wrong && <ReversalDialog settlement={settlement} line={wrong} onClose={() => setWrong(undefined)} />}
    </>
  );
}

/** A show that is settled again is worked out anew, and may have lost what somebody put right. */
function UncorrectedNotice({ settlement, earlierId }: { settlement: VenueSettlement; earlierId: string }) {
  const { t } = useSettlementTexts();
  const { and } = useFormat();
  // The full settlement is loaded by its id, as the comparison needs its lines. The sheet mounts
  // this notice only where no newer version exists, so a replaced one doesn't ask for it.
  const earlier = useQuery(settlementQuery(useVenueWork().brandId, earlierId)).data;
  // Compares the lines of both versions and gives the names of those whose correction is missing
  // from the later one. Until the earlier one has loaded, there are none.
  const names = earlier ? leftUncorrected(earlier.lines, settlement.lines) : [];
  // Nothing is shown both while loading and when no correction was lost, so the notice never
  // appears and then goes away for lack of names.
  if (!earlier || !names.length) return null;
  return (
    <Callout iconName="warning">
      <p>{t("settlements.uncorrected", { version: earlier.versionNo, lines: and(names) })}</p>
      <Link to={`?settlement=${earlier.id}`}>{t("settlements.open")}</Link>
    </Callout>
  );
}

interface LineProps {
  line: SettlementLine;
  /**
   * Null where the settlement has no event; it is only handed on to the texts.
   */
  eventId: string | null;
  isReversed: boolean;
  /**
   * Its absence is what hides the button; the line doesn't check any rights itself.
   */
  onReverse?: () => void;
}

/**
 * Draws one line with its source, time, explanation and amount. The amount keeps its sign here,
 * unlike in the dialog, which names it without.
 */
function Line({ line, eventId, isReversed, onReverse }: LineProps) {
  const { t, money, explanation, sourceText } = useSettlementTexts(eventId);
  const { moment } = useFormat();
  // May be empty, in which case the paragraph is left out.
  const why = explanation(line);
  return (
    <NamedItem as="li" aria-label={line.label} className="tw:flex tw:items-start tw:justify-between tw:gap-4 tw:py-3">
      <div className="tw:min-w-0">
        <div className={cn("tw:font-medium tw:wrap-anywhere", isReversed && "tw:text-ink-soft tw:line-through")}>
          {line.label}
        </div>
        <div className="tw:mt-1 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-xs tw:text-ink-faint">
          <Badge variant="tertiary" size="small" text={sourceText(line)} />
          {isReversed && <Badge variant="pending" size="small" text={t("settlements.reversed")} />}
          {moment(line.createdAt)}
        </div>
        {why && <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">{why}</p>}
        {line.note && <p className="tw:mt-1 tw:text-sm tw:wrap-anywhere tw:italic">{line.note}</p>}
      </div>
      <div className="tw:flex tw:shrink-0 tw:flex-col tw:items-end tw:gap-1">
        <span className={cn("tw:tabular-nums", isReversed && "tw:text-ink-soft tw:line-through")}>
          {money(line.amountCents, line.currency)}
        </span>
        {onReverse && (
          <Button variant="ghost" size="sm" className="tw:-mr-3" onClick={onReverse}>
            {t("settlements.actions.reverse")}
          </Button>
        )}
      </div>
    </NamedItem>
  );
}

interface ReversalDialogProps {
  settlement: VenueSettlement;
  line: SettlementLine;
  onClose: () => void;
}

/**
 * Asks why a line is wrong and what the right amount would be, and sends both as one reversal. The
 * user types an amount without thinking of its sign: for a cost of -30,000 cents, a typed £350 is
 * sent as -35,000, and for an income it stays 35,000. An amount left empty is sent as null, which
 * differs from a right amount of 0.
 */
function ReversalDialog({ settlement, line, onClose }: ReversalDialogProps) {
  const { t, money } = useSettlementTexts();
  const { and } = useFormat();
  const { brandId } = useVenueWork();
  const { label, kind, amountCents, currency } = line;
  // Lines that may have been worked out from this one. They aren't changed along with it, so the
  // dialog names them for the user to check.
  const shares = sharesOf(line, settlement.lines);
  // What the show costs is kept below zero, also where the wrong amount was nothing.
  const isCost = amountCents ? amountCents < 0 : kind === "deal" || kind === "costs";
  // The write takes an attempt besides the reversal and passes it on, so that a repeated try can
  // be told from a new one. The draft is named after settlement and line, which keeps what was
  // typed for one line out of the dialog of another.
  const reverse = useVenueWrite({
    write: (reversal: Reversal, attempt) => reverseLine(brandId, reversal, attempt),
    success: t("settlements.reverseDialog.done"),
  });
  return (
    <VenueFormDialog
      title={t("settlements.reverseDialog.title", { label })}
      submitLabel={t("settlements.actions.reverse")}
      draftName={`reverse ${settlement.id} ${line.id}`}
      initialValues={{ note: "", right: null as number | null }}
      onSubmit={({ note, right }) =>
        reverse({
          settlementId: settlement.id,
          lineId: line.id,
          note,
          amountCents: right && isCost ? -right : right,
        })
      }
      onClose={onClose}
    >
      <p>{t("settlements.reverseDialog.body", { amount: money(Math.abs(amountCents), currency) })}</p>
      {shares.length > 0 && (
        <Callout iconName="warning">{t("settlements.reverseDialog.shares", { lines: and(shares) })}</Callout>
      )}
      <TextAreaField name="note" label={t("settlements.reverseDialog.note")} rows={2} />
      {/* Without its correction, a line counts again, and can get its right amount itself. */}
      {!line.reversesLineId && (
        <MoneyField
          name="right"
          label={t("settlements.reverseDialog.right")}
          hint={t("settlements.reverseDialog.rightHint")}
          currency={currency}
        />
      )}
    </VenueFormDialog>
  );
}
