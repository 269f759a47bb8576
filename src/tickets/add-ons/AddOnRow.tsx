import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { formatNumber } from "@/kernel/format/numbers";
import { useLocale } from "@/kernel/format/useLocale";
import { Badge } from "@/kit/Badge";
import { Button } from "@/kit/Button";
import { cn } from "@/kit/cn";
import { CustomContextMenu, type MenuItem } from "@/kit/CustomContextMenu";
import { formatMoney } from "@/kit/money";
import type { AddOn, AddOnEntry } from "../add-on";
import { RowButton } from "../form/RowButton";
import { COLUMNS } from "../page/TypeList";
import type { AddOnAction } from "./useAddOnActions";

const BADGES = { active: "success", soldOut: "pending", inactive: "silver" } as const;

interface Props {
  addOn: AddOnEntry;
  currency: string | undefined;
  handle: ReactNode;
  isBusy: boolean;
  isLocked: boolean;
  onAction: (action: AddOnAction) => void;
}

/** One add-on of the list, with its variants under it. */
export function AddOnRow({ addOn, currency, handle, isBusy, isLocked, onAction }: Props) {
  const { t } = useTranslation("events");
  const locale = useLocale();
  const { name, active, variants } = addOn;
  const money = (amount: number, code = addOn.currency || currency) => formatMoney(amount, code, locale);
  const stockOf = ({ stock }: AddOn) =>
    stock === null ? t("addons.unlimited") : t("addons.left", { stock: formatNumber(stock, locale) });
  const status = !active ? "inactive" : addOn.stock === 0 ? "soldOut" : "active";
  const details = [
    variants.length > 0 && t("addons.variantCount", { count: variants.length }),
    addOn.prerequisiteTicketTypeIds?.length && t("addons.requiresTickets"),
    ...addOn.currencies.map((price) => price.faceValue && money(price.faceValue, price.currency)),
  ].filter(Boolean);

  const switchName = active ? "deactivate" : "activate";
  const items: MenuItem[] = [
    ...(addOn.isGroup
      ? [{ key: "variant", label: t("addons.addVariant"), onClick: () => onAction({ name: "editVariant", addOn }) }]
      : []),
    { key: "switch", label: t(`common:${switchName}`), onClick: () => onAction({ name: switchName, addOn }) },
    {
      key: "delete",
      label: t("common:delete"),
      variant: "danger",
      disabled: addOn.hasSales,
      tooltip: addOn.hasSales ? t("addons.cannotDeleteSold") : undefined,
      onClick: () => onAction({ name: "delete", addOn }),
    },
  ];

  return (
    <>
      <div className="tw:flex tw:items-start tw:gap-1.5 tw:@3xl:items-center tw:@3xl:gap-2">
        {handle}
        <div
          className={cn(
            "tw:grid tw:min-w-0 tw:grow tw:grid-cols-[minmax(0,1fr)_7rem] tw:items-center tw:gap-x-3 tw:gap-y-1.5",
            COLUMNS,
          )}
        >
          <div className="tw:min-w-0">
            <h3 className={cn("tw:font-medium tw:wrap-anywhere", !active && "tw:text-ink-soft")}>{name}</h3>
            {details.length > 0 && <p className="tw:text-xs tw:text-ink-soft">{details.join(" · ")}</p>}
          </div>
          <div className="tw:col-span-2 tw:row-start-2 tw:flex tw:@3xl:col-span-1 tw:@3xl:row-auto">
            <Badge variant={BADGES[status]} text={t(`eventTickets.status.${status}`)} />
          </div>
          <div className="tw:row-start-3 tw:tabular-nums tw:@3xl:row-auto">
            <div className="tw:font-medium">{addOn.faceValue ? money(addOn.faceValue) : t("common:free")}</div>
            {addOn.price > 0 && (
              <div className="tw:text-xs tw:text-ink-soft">
                {t("eventTickets.priceWithFees", { price: money(addOn.price) })}
              </div>
            )}
          </div>
          <div className="tw:row-start-3 tw:tabular-nums tw:@3xl:row-auto">{stockOf(addOn)}</div>
          <div className="tw:flex tw:items-center tw:justify-end tw:gap-1.5 tw:self-start tw:@3xl:self-center">
            <Button
              variant="tertiary"
              size="xs"
              isLoading={isBusy}
              disabled={isLocked}
              aria-label={t("tickets.editNamed", { name })}
              onClick={() => onAction({ name: "edit", addOn })}
            >
              {t("common:edit")}
            </Button>
            {!isLocked && <CustomContextMenu ariaLabel={t("addons.actionsFor", { name })} items={items} />}
          </div>
        </div>
      </div>
      {variants.length > 0 && (
        <ul aria-label={t("addons.variantsOf", { name })} className="tw:mt-2 tw:ml-7.5 tw:text-sm tw:@3xl:ml-8">
          {variants.map((variant) => (
            <li
              key={variant.id}
              className={cn("tw:grid tw:grid-cols-[minmax(0,1fr)_auto_auto] tw:items-center tw:gap-x-3", COLUMNS)}
            >
              <span className="tw:border-l-2 tw:border-line tw:py-1.5 tw:pl-3 tw:wrap-anywhere tw:@3xl:col-span-3">
                {variant.name}
              </span>
              <span className="tw:text-ink-soft tw:tabular-nums">{stockOf(variant)}</span>
              <span className="tw:flex tw:justify-end tw:gap-1.5">
                <RowButton
                  icon="edit"
                  label={t("tickets.editNamed", { name: variant.name })}
                  disabled={isLocked}
                  onClick={() => onAction({ name: "editVariant", addOn, variant })}
                />
                <RowButton
                  icon="trash"
                  label={t("addons.deleteNamed", { name: variant.name })}
                  disabled={isLocked || variant.hasSales}
                  onClick={() =>
                    // Without its last variant the add-on is gone too.
                    onAction(
                      variants.length > 1 ? { name: "deleteVariant", addOn, variant } : { name: "delete", addOn },
                    )
                  }
                />
              </span>
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
