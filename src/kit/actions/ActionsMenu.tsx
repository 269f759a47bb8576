/*
 * Gives the context menu a default trigger, a small button with a caret.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "./Button";
import { CustomContextMenu, type CustomContextMenuProps } from "./CustomContextMenu";
import { Icon } from "../icons/Icon";

type ActionsMenuProps<Context = undefined> = CustomContextMenuProps<Context> & { showMoreLabel?: ReactNode };

/** A menu of actions behind a labelled button. */
export function ActionsMenu<Context = undefined>(props: ActionsMenuProps<Context>) {
  const { t } = useTranslation();
  // A trigger from the caller wins, and `showMoreLabel` then has no effect.
  const trigger = props.trigger ?? (
    <Button variant="tertiary" size="sm" endIcon={<Icon name="caret-down" size={14} />}>
      {props.showMoreLabel ?? t("more")}
    </Button>
  );
  // `trigger` follows the spread, or an undefined one in `props` would override the default.
  return <CustomContextMenu<Context> {...props} trigger={trigger} />;
}
