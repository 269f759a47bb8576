import type { Placement } from "@floating-ui/react";
import { Fragment, use, useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "./Button";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { Menu, MenuEntry, type MenuEntryProps, type MenuTrigger } from "./Menu";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { RowNameId } from "./row-name";
import { labelBefore, labelled } from "../values/labelled";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";

export interface MenuItem<Context = undefined> {
  key: string;
  label?: ReactNode;
  /** The name of an icon, or an element. */
  startIcon?: IconSlot;
  onClick?: (context: Context) => void;
  disabled?: boolean;
  /** Says why a disabled item can't be chosen. */
  tooltip?: ReactNode;
  variant?: MenuEntryProps["variant"];
  className?: string;
  /** Draws the whole entry: a `MenuEntry`, a link or a button. */
  renderItem?: (context: Context) => ReactNode;
}

const placements = {
  "bottom-right": "bottom-end",
  "bottom-left": "bottom-start",
  "top-right": "top-end",
  "top-left": "top-start",
} satisfies Record<string, Placement>;

interface MenuLook {
  /** A button; three dots by default. */
  trigger?: MenuTrigger;
  /** The record's name, which tells its three dots from others': "More actions: Ada". A row gives it by itself. */
  name?: string;
  /** Names the three dots otherwise. */
  ariaLabel?: string;
  placement?: keyof typeof placements;
  onOpenChange?: (isOpen: boolean) => void;
  optionClassName?: string;
  containerClassName?: string;
}

export type CustomContextMenuProps<Context = undefined> = MenuLook &
  ({ items: readonly MenuItem<Context>[]; context: Context } | { items: readonly MenuItem[]; context?: never });

/** The actions of a row or card, behind one button. Each item's handler is given the `context`. */
export function CustomContextMenu<Context = undefined>(props: CustomContextMenuProps<Context>) {
  const {
    trigger,
    name,
    ariaLabel,
    placement = "bottom-right",
    onOpenChange,
    optionClassName,
    containerClassName,
  } = props;
  const { t } = useTranslation();
  const id = useId();
  const rowNameId = use(RowNameId);
  const isNamedByRow = !!rowNameId && !name && !ariaLabel;
  if (props.items.length === 0) return null;
  return (
    <Menu
      placement={placements[placement]}
      onOpenChange={onOpenChange}
      className={containerClassName}
      trigger={
        trigger ?? (
          <Button
            variant="ghost"
            size="icon-compact"
            id={id}
            aria-label={
              ariaLabel ?? (isNamedByRow ? labelBefore(t("moreActions")).trim() : labelled(t("moreActions"), name))
            }
            aria-labelledby={isNamedByRow ? `${id} ${rowNameId}` : undefined}
            className="tw:text-ink-soft tw:aria-expanded:bg-sunken tw:pointer-coarse:size-9"
            startIcon={<Icon name="dots" />}
          />
        )
      }
    >
      {hasContext(props)
        ? entries(props.items, props.context, optionClassName)
        : entries(props.items, undefined, optionClassName)}
    </Menu>
  );
}

const hasContext = <Context,>(
  props: CustomContextMenuProps<Context>,
): props is { items: readonly MenuItem<Context>[]; context: Context } => "context" in props;

function entries<Context>(items: readonly MenuItem<Context>[], context: Context, className?: string) {
  return items.map((item) => (
    <Fragment key={item.key}>
      {item.renderItem?.(context) ?? (
        <OverlayTrigger tooltip={item.disabled ? item.tooltip : undefined} placement="left" offsetValue={8}>
          <ItemEntry item={item} onClick={() => item.onClick?.(context)} className={cn(className, item.className)} />
        </OverlayTrigger>
      )}
    </Fragment>
  ));
}

/** Keeps `disabled` from the tooltip's trigger, which would wrap the entry in a tab stop of its own. */
function ItemEntry<Context>({ item, ...rest }: MenuEntryProps & { item: MenuItem<Context> }) {
  return (
    <MenuEntry
      {...rest}
      disabled={item.disabled}
      variant={item.variant}
      startIcon={item.startIcon && <SlotIcon icon={item.startIcon} size={16} />}
    >
      {item.label}
    </MenuEntry>
  );
}
