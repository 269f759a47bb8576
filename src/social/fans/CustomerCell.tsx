/*
 * Shows the customer linked to a fan or, failing that, the suggested one, marked as a suggestion.
 * Both sources offer the same three fields, so most of the cell doesn't care which it got. A dash
 * stands where there is neither.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { Skeleton } from "@/kit/status/Skeleton";
import { customerNameOf, type FanMatchSuggestion, type SocialFan } from "./fans";

interface CustomerCellProps {
  fan: SocialFan;
  suggestion: FanMatchSuggestion | undefined;
  /** The suggested customers are still being read. */
  isBeingNamed: boolean;
}

/** The customer that a fan is, or may be. */
export function CustomerCell({ fan, suggestion, isBeingNamed }: CustomerCellProps) {
  const { t } = useTranslation("socialFans");
  const format = useFormat();
  // A confirmed link wins; the suggestion isn't looked at then.
  const shown = fan.customer ? fan : suggestion;
  if (!shown) return "—";
  const { customer, isTicketBuyer, ticketOrderCount: count } = shown;
  const isLinked = !!fan.customer;
  // A linked customer without a name can still be told by id, such as "#12". A suggestion gets a
  // general text.
  const fallback = isLinked ? `#${fan.customer!.id}` : t("panel.customerFallback");
  const name = (customer && customerNameOf(customer)) || fallback;
  // The placeholder bars appear only for a suggestion whose customer is still being read, as a
  // linked fan has one already. The email is dropped where it is already serving as the name. The
  // line of orders follows `isTicketBuyer` for a link, but needs a count above 0 for a suggestion.
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:items-start tw:gap-0.5">
      {!isLinked && (
        <Badge
          size="small"
          variant={isTicketBuyer ? "success" : "silver"}
          iconName={isTicketBuyer ? "ticket" : undefined}
          text={t(isTicketBuyer ? "suggestedBuyerMatch" : "suggestedMatch")}
        />
      )}
      {!customer && isBeingNamed ? (
        <>
          <Skeleton className="tw:my-0.5 tw:w-28" />
          <Skeleton className="tw:w-40" />
        </>
      ) : (
        <span className="tw:max-w-full tw:truncate tw:font-medium">{name}</span>
      )}
      {customer?.email && customer.email !== name && (
        <span className="tw:max-w-full tw:text-xs tw:wrap-anywhere tw:text-ink-soft">{customer.email}</span>
      )}
      {(isLinked ? isTicketBuyer : count > 0) && (
        <span className="tw:text-xs tw:text-ink-soft">
          {t("ticketBuyerOrders", { count, formatted: format.number(count) })}
        </span>
      )}
    </div>
  );
}
