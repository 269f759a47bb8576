/*
 * Two table cells for a ticket type: its price with the fees behind it, and how much of it has
 * been sold. Both only format what they are given; the sales figures come from `salesOf`, and
 * amounts and counts go through the shared formatter.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { TicketType } from "../ticket-type";
import { salesOf } from "./type-rules";

interface PriceProps {
  of: Pick<TicketType, "price" | "faceValue" | "currency" | "feeBreakdown">;
  event: Event;
}

/** The price that the organiser set, over what a buyer pays; pointing at that shows what it is made of. */
export function Price({ of: { price, faceValue = price, currency, feeBreakdown = [] }, event }: PriceProps) {
  // placeholder
  const { t } = useTranslation("events");
  const format = useFormat();
  // An empty currency on the type falls back to the event's as well, because of `||`.
  const money = (amount: number | undefined) => format.money(amount, currency || event.currency?.currency);
  const withFees = t("eventTickets.priceWithFees", { price: money(price) });
  // The parts have no id and labels might repeat, so the position serves as key.
  const parts = feeBreakdown.map(({ label, amount }, index) => (
    <div key={index} className="tw:flex tw:justify-between tw:gap-4">
      <span>{label}</span> <span className="tw:tabular-nums">{money(amount)}</span>
    </div>
  ));

  // The upper line shows `faceValue`, which falls back to `price` only when undefined. "Free"
  // depends on the face value and the lower line on `price`, so a type with face value 0 and a
  // price of 2 shows both. The fee button stops its press from bubbling, so that asking for the
  // breakdown does not also trigger a handler on the surrounding row.
  return (
    <div className="tw:tabular-nums">
      <div className="tw:font-medium tw:text-ink">{faceValue === 0 ? t("common:free") : money(faceValue)}</div>
      {!!price && (
        <div className="tw:text-xs tw:text-ink-soft">
          {parts.length === 0 ? (
            withFees
          ) : (
            <OverlayTrigger tooltip={parts} placement="top" offsetValue={10} delay={0}>
              <button
                type="button"
                onClick={(press) => press.stopPropagation()}
                className="tw:inline-flex tw:cursor-help tw:items-center tw:gap-1 tw:rounded-tag tw:whitespace-nowrap"
              >
                {withFees}
                <Icon name="info" size={12} className="tw:text-ink-faint" />
                <span className="tw:sr-only">{t("ticket.feeBreakdown")}</span>
              </button>
            </OverlayTrigger>
          )}
        </div>
      )}
    </div>
  );
}

export function SoldOfTotal({ type }: { type: TicketType }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // `salesOf` adds up a list, so a single type is wrapped in one.
  const { sold, total } = salesOf([type]);
  // Without a total there is no share to draw, and this return also keeps the division below from
  // dividing by zero. A stock of exactly null reads as unlimited; otherwise the remaining number
  // is shown.
  if (!total)
    return type.stock === null ? t("addons.unlimited") : t("addons.left", { stock: format.number(type.stock) });
  // With 131 of 150 sold the bar stands at about 87 percent. It changes tone once `sold` reaches
  // `total`.
  return (
    <div className="tw:flex tw:min-w-20 tw:flex-col tw:gap-1.5">
      <div className="tw:whitespace-nowrap tw:tabular-nums">
        <span className="tw:font-medium">{format.number(sold)}</span>{" "}
        <span className="tw:text-sm tw:text-ink-soft">
          {t("eventTickets.ofTotal", { total: format.number(total) })}
        </span>
      </div>
      <ProgressBar
        size="thin"
        value={(sold / total) * 100}
        minVisibleValue={2}
        hasDotAtZero={false}
        tone={sold >= total ? "success" : "peach"}
        ariaLabel={t("eventTickets.colSold")}
      />
    </div>
  );
}
