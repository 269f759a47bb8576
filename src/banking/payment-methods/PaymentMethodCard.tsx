/*
 * Draws a payment method as a name block, as badges, and as a framed card that joins the two. The
 * name and the badges are exported on their own so that a table can put them in separate columns.
 * Nothing here keeps state: selection and clicks belong to the caller, and the card reports a
 * click by handing back its method.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { isStripeMethod, type BrandPaymentMethod } from "./payment-method-service";
import { paymentMethodAccount, paymentMethodDisplayName, paymentProviderLabel } from "./method-readings";

interface OfMethod {
  method: BrandPaymentMethod;
}

/**
 * The tile shows Stripe's icon, or else one capital letter from the provider's label, falling back
 * to the title: no label and the title "cash box" give "C". It is hidden from screen readers
 * because the title beside it already names the method. An empty display name or account gets a
 * translated substitute.
 */
export function PaymentMethodName({ method }: OfMethod) {
  const { t } = useTranslation("common", { keyPrefix: "paymentMethodCard" });
  const title = paymentMethodDisplayName(method) || t("fallbackName");
  return (
    <span className="tw:flex tw:min-w-0 tw:grow tw:basis-48 tw:items-center tw:gap-3">
      <span
        aria-hidden
        className="tw:grid tw:size-10 tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-canvas tw:font-semibold tw:text-ink-soft"
      >
        {isStripeMethod(method) ? (
          <Icon name="stripe-badge" size={32} />
        ) : (
          (paymentProviderLabel(method.provider) || title).charAt(0).toUpperCase()
        )}
      </span>
      <span className="tw:flex tw:min-w-0 tw:flex-col tw:wrap-anywhere">
        <span className="tw:font-medium tw:text-ink">{title}</span>
        <span className="tw:text-sm tw:text-ink-soft">{paymentMethodAccount(method) || t("noAccountId")}</span>
      </span>
    </span>
  );
}

interface BadgesProps extends OfMethod {
  showStatus?: boolean;
  showDefaultBadge?: boolean;
}

/**
 * Both badges are shown unless switched off. The status badge appears for either value of
 * isEligible, while the default badge also needs the method itself to be the default.
 */
export function PaymentMethodBadges({ method, showStatus = true, showDefaultBadge = true }: BadgesProps) {
  const { t } = useTranslation("common", { keyPrefix: "paymentMethodCard" });
  const { isEligible, isDefault } = method;
  return (
    <span className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5">
      {showStatus && (
        <Badge text={t(isEligible ? "statusActive" : "statusHidden")} variant={isEligible ? "success" : "silver"} />
      )}
      {showDefaultBadge && isDefault && <Badge text={t("default")} variant="orin" />}
    </span>
  );
}

/**
 * Leaves out the inherited method in order to declare it again as possibly undefined, which a card
 * accepts and its parts don't.
 */
interface PaymentMethodCardProps extends Omit<BadgesProps, "method"> {
  method: BrandPaymentMethod | undefined;
  actions?: ReactNode;
  className?: string;
  showConnectedBy?: boolean;
  /** Makes the card a button, which `isSelected` shows as pressed. */
  onClick?: (method: BrandPaymentMethod) => void;
  /**
   * Without `onClick` it still colours the border, but there is no pressed state to announce.
   */
  isSelected?: boolean;
}

export function PaymentMethodCard(props: PaymentMethodCardProps) {
  // What is left in badges goes straight to PaymentMethodBadges, so a new card prop has to be
  // picked out here. A switch left undefined takes its default there.
  const { method, actions, className, showConnectedBy = true, onClick, isSelected, ...badges } = props;
  const { t } = useTranslation("common", { keyPrefix: "paymentMethodCard" });
  const format = useFormat();
  // Stands after the hooks, so that their order stays the same when the method comes or goes.
  if (!method) return null;

  const { connectedByName: name, connectedAt } = method;
  const date = connectedAt && format.day(connectedAt);
  // Name and date give connectedByOn, a name alone connectedBy, a date alone connectedOn. With
  // neither, the value is falsy and the paragraph is left out.
  const connectedBy = name
    ? t(date ? "connectedByOn" : "connectedBy", { name, date })
    : date && t("connectedOn", { date });
  // A real button brings keyboard use and focus with it; its type keeps a click from submitting a
  // surrounding form.
  const Frame = onClick ? "button" : "div";
  return (
    <div className={className}>
      <Frame
        {...(onClick && { type: "button", "aria-pressed": isSelected, onClick: () => onClick(method) })}
        className={cn(
          "tw:flex tw:w-full tw:flex-wrap tw:items-center tw:gap-3 tw:rounded-control tw:border tw:border-line tw:bg-surface tw:p-3 tw:text-start",
          onClick && "tw:cursor-pointer tw:hover:bg-canvas",
          isSelected && "tw:border-accent tw:ring-1 tw:ring-accent",
        )}
      >
        <PaymentMethodName method={method} />
        <PaymentMethodBadges method={method} {...badges} />
        {actions}
      </Frame>
      {showConnectedBy && connectedBy && <p className="tw:mt-2 tw:text-sm tw:text-ink-soft">{connectedBy}</p>}
    </div>
  );
}
