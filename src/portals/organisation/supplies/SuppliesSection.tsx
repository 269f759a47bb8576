/*
 * Shows a supplier what the event wants from it, grouped by supplier and list, with the ways to
 * answer. Rows confirm a line, take back an offer or ask for the offer dialog, of which there is
 * one for the whole section. The actions are created once here and shared with the rows, so that
 * each can tell from the pending input whether it is the one at work. New answers reach the screen
 * through `data`; the only state kept here is the line whose offer is being written.
 */
import { useState } from "react";
import { useHireListsFormat } from "@/artists/useHireListsFormat";
import { currentOf } from "@/kernel/lists/current-of";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { labelled } from "@/kit/values/labelled";
import { sentences } from "@/kit/values/sentences";
import { laterDialog } from "../../later-dialog";
import type { OrganisationSectionProps } from "../sections";
import { SupplierQuoteUpload } from "./SupplierQuoteUpload";
import type { SuppliesData, SupplyLine } from "./supplies";
import { useSupplyActions } from "./useSupplyActions";

/**
 * Imported on its own, so that the form's code isn't part of this module. `OfferDialog` has to
 * stay a named export for this to find it.
 */
const OfferDialog = laterDialog(async () => (await import("./OfferDialog")).OfferDialog);

/** What the organisation brings as a supplier, list by list. */
export function SuppliesSection({ token, data, closed }: OrganisationSectionProps<SuppliesData>) {
  const { t } = useEquipmentLabels();
  const actions = useSupplyActions(token);
  // The line as it stood when its button was pressed. The dialog gets it through `currentOf` with
  // the present lines, and undefined means that it is closed.
  const [asked, setAsked] = useState<SupplyLine>();
  const { suppliers, currency, eventName } = data;
  // Lines of all suppliers together: the button that confirms everything sends them in one
  // request, even when they belong to different suppliers.
  const all = suppliers.flatMap(({ lines }) => lines);
  // The button for these needs at least two, as a single one has its own button in its row. For
  // the same reason it shows its spinner only while more than one line is pending.
  const open = all.filter(({ needsAnswer }) => needsAnswer);
  // Goes by the lists and not by the lines, so a list without lines still gets its heading. With
  // no suppliers at all `every` gives true, and the text for an empty page is shown.
  const isEmpty = suppliers.every(({ lists }) => !lists.length);
  return (
    <Card
      title={t("supplierPage.title", { event: eventName })}
      subtitle={!isEmpty && t("supplierPage.intro")}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
    >
      {isEmpty && <p className="tw:text-ink-soft">{t("supplierPage.empty")}</p>}
      {suppliers.map(({ id, lists, lines, quotes }) =>
        lists.map((list) => (
          <section key={`${id} ${list}`} aria-label={t(`lists.${list}`)} className="tw:flex tw:flex-col tw:gap-2">
            <h3 className="tw:font-medium">{t(`lists.${list}`)}</h3>
            <RecordList>
              {lines
                .filter((line) => line.list === list)
                .map((line) => (
                  <Line key={line.id} {...{ line, currency, closed, actions }} onOffer={() => setAsked(line)} />
                ))}
            </RecordList>
            {quotes
              .filter((quote) => quote.list === list)
              .map((quote) => (
                <p key={quote.id} className="tw:text-sm tw:wrap-anywhere tw:text-ink-soft">
                  {t("supplierPage.quote", { name: quote.filename })}
                </p>
              ))}
          </section>
        )),
      )}
      {!closed && open.length > 1 && (
        <Button
          variant="tertiary"
          fitContent
          data-confirms
          isLoading={(actions.confirmLines.pendingInput?.length ?? 0) > 1}
          onClick={() => actions.confirmLines.start(open)}
        >
          {t("supplierPage.confirmAll")}
        </Button>
      )}
      {!closed &&
        suppliers.map(
          ({ id, lists }) =>
            lists.length > 0 && (
              <SupplierQuoteUpload
                key={id}
                lists={lists}
                busy={actions.uploadQuote.isPending}
                onUpload={(list, file) => actions.uploadQuote.start({ supplierId: id, list, file })}
              />
            ),
        )}
      <OfferDialog
        isOpen={!!asked}
        line={currentOf(all, asked)}
        currency={currency}
        ask={actions.ask}
        onClose={() => setAsked(undefined)}
      />
    </Card>
  );
}

interface LineProps {
  line: SupplyLine;
  currency: string;
  closed: boolean;
  /**
   * The section's own actions, not a set for each row. A row compares the id in the pending input
   * with its line's id before it shows a spinner.
   */
  actions: ReturnType<typeof useSupplyActions>;
  /**
   * Tells the section which line to open the dialog for; the row keeps no state of its own.
   */
  onOffer: () => void;
}

/**
 * One line with what was said about it so far. The texts and the badge stay when the page is
 * closed, while each button also asks for `closed` to be false.
 */
function Line({ line, currency, closed, actions: { confirmLines, withdraw }, onOffer }: LineProps) {
  const { t } = useEquipmentLabels();
  const { money, period } = useHireListsFormat();
  const { name, quantity, notes, promised, needsAnswer, canChange, reply } = line;
  // Names the last offer for the notes below: 2 haze machines at 3000 cents give "2 × Haze
  // machine, £30.00 each". Without a price only the first part is left. The check is against null,
  // so a price of 0 is still named.
  const offer =
    reply &&
    [
      t("replies.offer", { count: reply.quantity, item: name }),
      reply.unitCents !== null && t("replies.price", { price: money(reply.unitCents, currency) }),
    ]
      .filter(Boolean)
      .join(", ");
  return (
    <RecordRow
      isStacked
      title={t("replies.offer", { count: quantity, item: name })}
      notes={[
        [line.period && period(line.period), notes].filter(Boolean).join(" · "),
        reply?.status === "pending" && t("supplierPage.waiting", { offer }),
        reply?.status === "declined" && sentences(t("supplierPage.refused", { offer }), reply.answerNote),
      ]}
    >
      {promised !== null && !needsAnswer && (
        <Badge variant="success" size="small" text={t("supplierPage.brings", { count: promised })} />
      )}
      {!closed && reply?.status === "pending" && (
        <Button
          size="sm"
          variant="tertiary"
          data-confirms
          aria-label={labelled(t("supplierPage.withdraw"), name)}
          isLoading={withdraw.pendingInput?.id === line.id}
          onClick={() => withdraw.start(line)}
        >
          {t("supplierPage.withdraw")}
        </Button>
      )}
      {!closed && needsAnswer && (
        <Button
          size="sm"
          variant="tertiary"
          data-confirms
          aria-label={labelled(t("supplierPage.confirm"), name)}
          isLoading={confirmLines.pendingInput?.[0]?.id === line.id}
          onClick={() => confirmLines.start([line])}
        >
          {t("supplierPage.confirm")}
        </Button>
      )}
      {!closed && (needsAnswer || canChange) && (
        <Button size="sm" variant="tertiary" aria-label={labelled(t("supplierPage.offer"), name)} onClick={onOffer}>
          {t("supplierPage.offer")}
        </Button>
      )}
    </RecordRow>
  );
}
