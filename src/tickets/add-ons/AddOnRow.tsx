/*
 * Draws an add-on as a row of the inventory list, and below it a smaller row for each variant. It
 * changes nothing itself: menu items and buttons send an `AddOnAction` to the host, which carries
 * it out. The figures of a group come ready-made from `toAddOnEntries`, so the same code serves
 * groups and single add-ons. A locked row loses its menu, and the buttons of its variants are
 * disabled.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { CustomContextMenu, type MenuItem } from "@/kit/actions/CustomContextMenu";
import type { AddOn, AddOnEntry } from "../add-on";
import { additionalPrices } from "../event-currencies";
import { RowButton } from "../form/RowButton";
import { COLUMNS, InventoryRow } from "../page/InventoryList";
import { Price } from "../page/type-figures";
import { TypeStatusBadge } from "../SaleStatus";
import type { AddOnAction } from "./useAddOnActions";

interface Props {
  event: Event;
  addOn: AddOnEntry;
  isBusy: boolean;
  isLocked: boolean;
  onAction: (action: AddOnAction) => void;
}

/** One add-on of the list, with its variants under it. */
export function AddOnRow({ event, addOn, isBusy, isLocked, onAction }: Props) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const { name, active, variants } = addOn;
  // Null means no limit, and 0 is shown as a number. For a group this is the sum of its variants,
  // so 3 and 4 give 7, but a single unlimited variant makes the whole group unlimited.
  const stockOf = ({ stock }: AddOn) =>
    stock === null ? t("addons.unlimited") : t("addons.left", { stock: format.number(stock) });
  // Being switched off outranks being sold out. Stock without a limit is null, not 0, and so never
  // counts as sold out.
  const status = !active ? "inactive" : addOn.stock === 0 ? "soldOut" : "active";
  // A condition that isn't met leaves false, undefined or 0 in this list, so whatever shows the
  // details has to pass over such entries.
  const details = [
    variants.length > 0 && t("addons.variantCount", { count: variants.length }),
    addOn.prerequisiteTicketTypeIds?.length && t("addons.requiresTickets"),
    ...additionalPrices(event, addOn.currencies).map(({ faceValue, currency }) => format.money(faceValue, currency)),
  ];

  // Serves as the name of the action and as the end of the translation key, so the two must stay
  // the same word.
  const switchName = active ? "deactivate" : "activate";
  const addVariant: MenuItem = {
    key: "variant",
    label: t("addons.addVariant"),
    startIcon: "plus",
    // No variant goes along here, which sets adding apart from editing: the edit button of a
    // variant sends the same action with its variant.
    onClick: () => onAction({ name: "editVariant", addOn }),
  };
  // Only a group can take another variant. Deleting is barred once something has been sold, and a
  // group counts as sold as soon as one of its variants has sales.
  const items: MenuItem[] = [
    ...(addOn.isGroup ? [addVariant] : []),
    {
      key: "switch",
      label: t(`common:${switchName}`),
      startIcon: "toggle",
      onClick: () => onAction({ name: switchName, addOn }),
    },
    {
      key: "delete",
      label: t("common:delete"),
      startIcon: "trash",
      variant: "danger",
      disabled: addOn.hasSales,
      tooltip: addOn.hasSales ? t("addons.cannotDeleteSold") : undefined,
      onClick: () => onAction({ name: "delete", addOn }),
    },
  ];

  // Each variant's delete button looks at that variant's own sales, so an unsold variant can still
  // be removed from a group that has sold others. With one variant left the group's sales are
  // those of that variant, so its button and the menu item for the whole group are barred alike.
  return (
    <>
      <InventoryRow
        name={name}
        isActive={active}
        details={details}
        status={<TypeStatusBadge status={status} />}
        price={<Price of={addOn} event={event} />}
        quantity={stockOf(addOn)}
        menu={!isLocked && <CustomContextMenu name={name} items={items} />}
        isBusy={isBusy}
        isLocked={isLocked}
        onEdit={() => onAction({ name: "edit", addOn })}
      />
      {variants.length > 0 && (
        <ul
          aria-label={t("addons.variantsOf", { name })}
          className="tw:-mt-1 tw:pr-3 tw:pb-3 tw:pl-9.5 tw:text-sm tw:@3xl:pr-5 tw:@3xl:pl-11"
        >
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
                  whyDisabled={variant.hasSales ? t("addons.cannotDeleteSold") : undefined}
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
