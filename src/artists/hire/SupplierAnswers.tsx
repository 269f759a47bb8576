/*
 * Lists what suppliers have offered for single lines and the quote files they sent, and lets those
 * who may edit decide on them. One query brings both for the whole event, and each is narrowed to
 * this list in its own way: quotes by their list, replies by finding their line among those passed
 * in. Accepting starts at once, while declining first opens a dialog for a note. The writes belong
 * to the actions object from the parent, whose dismissQuote also brings a dialog that has to be
 * rendered here.
 */
import { useQuery } from "@tanstack/react-query";
import { fileAddress } from "@/kernel/api/file-address";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { useEquipmentLabels } from "@/site/useEquipmentLabels";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { NamedItem } from "@/kit/layout/NamedItem";
import { labelled } from "@/kit/values/labelled";
import { useState } from "react";
import { useHireListsFormat } from "../useHireListsFormat";
import { hireGoodsQuery, isPromised, type HireLine, type SupplierQuote, type SupplierReply } from "./hire";
import type { useHireGoodsActions } from "./useHireGoodsActions";

interface SupplierAnswersProps {
  eventId: string;
  list: string;
  lines: readonly HireLine[];
  mayEdit: boolean;
  actions: ReturnType<typeof useHireGoodsActions>;
}

/**
 * Shared by the rows of replies and quotes so that the two cards look alike; the first row drops
 * its top border.
 */
const ROW = "tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:border-t tw:border-line tw:py-2.5 tw:first:border-t-0";

/** What the suppliers have answered and quoted, until somebody has decided on it. */
export function SupplierAnswers({ eventId, list, lines, mayEdit, actions }: SupplierAnswersProps) {
  const { t } = useEquipmentLabels();
  // Needed beside the equipment labels for the hint in the decline dialog.
  const { t: ofLists } = useHireListsFormat();
  const { data } = useQuery(hireGoodsQuery(eventId));
  // Holds the reply being declined, and its presence is what keeps the dialog open. The note is
  // optional: one left empty is sent as null, the same as when accepting.
  const [declined, setDeclined] = useState<SupplierReply>();
  // A reply whose line isn't among the lines is dropped, because flatMap flattens the empty array
  // away: with three replies of which one belongs to another list's line, two rows remain. Until
  // the query has data there are none.
  const replies = (data?.replies ?? []).flatMap((reply) => {
    const line = lines.find(({ id }) => id === reply.line.id);
    // Counts as ordered only when the line is promised and has nothing left to order, so a
    // promised line with 2 still to order doesn't get the remark.
    return line ? { reply, isOrdered: isPromised(line) && !line.toOrder } : [];
  });
  // Falls back to an empty list until the query has answered, which leaves out the whole card
  // instead of showing an empty one.
  const quotes = data?.quotes.filter((quote) => quote.list === list) ?? [];
  return (
    <>
      {replies.length > 0 && (
        <Card title={t("replies.title")}>
          <ul>
            {replies.map(({ reply, isOrdered }) => (
              <NamedItem
                key={reply.id}
                as="li"
                aria-label={labelled(reply.supplier.name, reply.line.name)}
                className={ROW}
              >
                <ReplyWords reply={reply} isOrdered={isOrdered} />
                {mayEdit && (
                  <>
                    <Button
                      data-confirms
                      size="sm"
                      variant="tertiary"
                      isLoading={actions.answer.pendingInput?.reply.id === reply.id}
                      onClick={() => actions.answer.start({ reply, decision: "accept", note: null })}
                    >
                      {t("replies.accept")}
                    </Button>
                    <Button size="sm" variant="tertiary" onClick={() => setDeclined(reply)}>
                      {t("replies.decline")}
                    </Button>
                  </>
                )}
              </NamedItem>
            ))}
          </ul>
        </Card>
      )}
      {quotes.length > 0 && (
        <Card title={t("quotes.title")}>
          <ul>
            {quotes.map((quote) => (
              <QuoteRow key={quote.id} {...{ quote, mayEdit, actions }} />
            ))}
          </ul>
        </Card>
      )}
      {actions.dismissQuote.dialog}
      {declined && (
        <ReasonDialog
          title={t("replies.declineTitle", { name: declined.supplier.name })}
          label={t("goods.note")}
          hint={ofLists("fields.supplierSees")}
          required={false}
          confirmLabel={t("replies.decline")}
          cancelLabel={t("actions.back")}
          onConfirm={(note) => actions.answer({ reply: declined, decision: "decline", note: note || null })}
          onClose={() => setDeclined(undefined)}
        />
      )}
    </>
  );
}

function ReplyWords({ reply, isOrdered }: { reply: SupplierReply; isOrdered: boolean }) {
  const { t } = useEquipmentLabels();
  const { money } = useHireListsFormat();
  // The price is tested against null and not for truth, so an offer at 0 still shows its price;
  // with null the price and its separator are left out. An empty note is dropped in the same way.
  const { supplier, line, quantity, unitCents, currency, note } = reply;
  return (
    <span className="tw:min-w-48 tw:grow tw:wrap-anywhere">
      <span className="tw:font-medium">{t("replies.offer", { count: quantity, item: line.name })}</span>
      <span className="tw:block tw:text-sm tw:text-ink-soft">
        {[supplier.name, unitCents !== null && t("replies.price", { price: money(unitCents, currency) }), note]
          .filter(Boolean)
          .join(" · ")}
      </span>
      {isOrdered && <span className="tw:block tw:text-sm">{t("replies.ordered")}</span>}
    </span>
  );
}

interface QuoteRowProps extends Pick<SupplierAnswersProps, "mayEdit" | "actions"> {
  quote: SupplierQuote;
}

function QuoteRow({ quote, mayEdit, actions }: QuoteRowProps) {
  const { t } = useEquipmentLabels();
  // The status decides what a row offers. Only "new" has the button to have the file read, the
  // other three statuses handled here show a badge, and the number of prices appears only for
  // "read". Dismissing is possible in any status for those who may edit.
  const { id, supplier, filename, url, status, prices } = quote;
  // Without a usable address the file's name is shown as plain text instead of a link.
  const address = fileAddress(url);
  return (
    <NamedItem as="li" aria-label={quote.filename} className={ROW}>
      <span className="tw:min-w-48 tw:grow tw:wrap-anywhere">
        {address ? (
          <a href={address} target="_blank" rel="noreferrer" className="tw:font-medium">
            {filename}
          </a>
        ) : (
          <span className="tw:font-medium">{filename}</span>
        )}
        <span className="tw:block tw:text-sm tw:text-ink-soft">
          {[supplier.name, status === "read" && t("quotes.prices", { count: prices })].filter(Boolean).join(" · ")}
        </span>
      </span>
      {status === "read" && <Badge variant="success" text={t("quotes.read")} />}
      {status === "reading" && <Badge variant="pending" text={t("quotes.reading")} />}
      {status === "unreadable" && <Badge variant="danger" text={t("quotes.unreadable")} />}
      {mayEdit && status === "new" && (
        <Button data-confirms size="sm" variant="tertiary" onClick={() => actions.readQuote.start(id)}>
          {t("quotes.letRead")}
        </Button>
      )}
      {mayEdit && (
        <Button data-confirms size="sm" variant="tertiary" onClick={() => actions.dismissQuote.start(quote)}>
          {t("quotes.dismiss")}
        </Button>
      )}
    </NamedItem>
  );
}
