import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { useWindowWidth } from "../browser/useWindowWidth";
import { Icon } from "../icons/Icon";
import { SlotIcon, type IconSlot } from "../icons/SlotIcon";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { Button } from "./Button";
import { CustomContextMenu } from "./CustomContextMenu";
import { MenuEntry, type MenuTrigger } from "./Menu";

/** Something the user can do to a page, a card or a row; it is drawn as a button or as a menu's entry. */
export interface Action {
  label: string;
  startIcon?: IconSlot;
  onClick?: () => void;
  /** An address of the dashboard, in place of `onClick`. */
  to?: string;
  disabled?: boolean;
  /** Says why a disabled action can't be chosen. */
  tooltip?: ReactNode;
  isLoading?: boolean;
  variant?: "default" | "danger";
  walkthroughId?: string;
  /** Stands in the menu also where there is room for a button: it is seldom wanted, or does harm. */
  isFolded?: boolean;
}

/** May have gaps, for `mayDelete && { label, onClick }`. */
export type Actions = readonly (Action | false | "" | null | undefined)[];

const offered = (actions: Actions) => actions.filter((action) => !!action);

/** The actions of a row or card behind three dots; nothing when there are none. `name` tells the rows' menus apart. */
export function RowMenu({ actions, name, trigger }: { actions: Actions; name?: string; trigger?: MenuTrigger }) {
  return (
    <CustomContextMenu
      trigger={trigger}
      name={name}
      items={offered(actions).map((action) => ({
        ...action,
        key: action.label,
        disabled: action.disabled || action.isLoading,
        renderItem: action.to && !action.disabled ? () => <LinkEntry {...action} /> : undefined,
      }))}
    />
  );
}

function LinkEntry({ to = "", label, startIcon }: Action) {
  const navigate = useNavigate();
  return (
    <MenuEntry startIcon={startIcon && <SlotIcon icon={startIcon} size={16} />} onClick={() => void navigate(to)}>
      {label}
    </MenuEntry>
  );
}

const MOST_BUTTONS = 3;

interface SecondaryActionsProps {
  actions: Actions;
  size?: "default" | "sm";
  /** Names the menu where the page has another one. */
  menuLabel?: string;
}

/** Quiet buttons beside a primary one. Those that are too many go into a menu, and on a phone all of them. */
export function SecondaryActions({ actions, size = "default", menuLabel }: SecondaryActionsProps) {
  const { t } = useTranslation();
  const isPhone = useWindowWidth((width) => width < 768);
  const all = offered(actions);
  const most = isPhone ? 0 : all.length > MOST_BUTTONS ? MOST_BUTTONS - 1 : MOST_BUTTONS;
  const buttons = all.filter(({ isFolded }) => !isFolded).slice(0, most);
  const folded = all.filter((action) => !buttons.includes(action));
  return (
    <>
      {buttons.map((action) => (
        <ActionButton key={action.label} action={action} size={size} />
      ))}
      <RowMenu
        actions={folded}
        trigger={
          <Button
            variant="tertiary"
            size="icon"
            aria-label={menuLabel ?? t("moreActions")}
            isLoading={folded.some((action) => action.isLoading)}
            data-walkthrough={folded.find((action) => action.walkthroughId)?.walkthroughId}
            className={size === "sm" ? "tw:size-8" : "tw:pointer-coarse:size-11"}
            startIcon={<Icon name="dots" />}
          />
        }
      />
    </>
  );
}

function ActionButton({ action, size }: { action: Action; size: "default" | "sm" }) {
  const { label, startIcon, to, tooltip, variant, walkthroughId, ...rest } = action;
  const props = {
    ...rest,
    size,
    variant: variant === "danger" ? "secondary" : "tertiary",
    startIcon: startIcon && <SlotIcon icon={startIcon} size={16} />,
    "data-walkthrough": walkthroughId,
    children: label,
  } as const;
  const button = to ? <Button as={Link} to={to} {...props} /> : <Button {...props} />;
  return action.disabled && tooltip ? <OverlayTrigger tooltip={tooltip}>{button}</OverlayTrigger> : button;
}
