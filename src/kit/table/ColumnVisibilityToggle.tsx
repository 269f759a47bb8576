/*
 * Offers a menu of tick boxes, one for each column that can be hidden, and a badge with the number
 * hidden. It keeps no state: the caller owns the set of hidden keys, a click only reports a key,
 * and the ticks change when a new set comes in.
 */
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { CountBadge } from "../badges/CountBadge";
import { Icon } from "../icons/Icon";
import { Menu, MenuEntry } from "../actions/Menu";
import { TickMark } from "../icons/TickMark";
import { SELECT_COLUMN, type DataTableColumn } from "./column";

interface ColumnVisibilityToggleProps<Row> {
  columns: readonly DataTableColumn<Row>[];
  hiddenKeys: ReadonlySet<string>;
  onToggle: (key: string) => void;
}

export function ColumnVisibilityToggle<Row>({ columns, hiddenKeys, onToggle }: ColumnVisibilityToggleProps<Row>) {
  const { t } = useTranslation();
  // The selection column and columns without a title are left out, as they'd have no useful name
  // in the menu. They therefore can't be hidden from here.
  const listed = columns.filter(({ key, title }) => title && key !== SELECT_COLUMN);
  if (listed.length === 0) return null;
  // Counted from the listed columns and not from the set's size, so a key that matches none of
  // them doesn't raise the badge.
  const hiddenCount = listed.filter(({ key }) => hiddenKeys.has(key)).length;

  return (
    <div className="tw:relative tw:flex">
      <Menu
        label={t("dataTable.columnVisibility")}
        trigger={
          <Button
            variant="ghost"
            size="icon-compact"
            aria-label={t("dataTable.toggleColumns")}
            title={t("dataTable.toggleColumns")}
            className={hiddenCount > 0 ? "tw:text-accent" : "tw:text-ink-soft"}
            startIcon={<Icon name="eye" size={14} />}
          />
        }
      >
        {listed.map(({ key, title, copyTitle }) => {
          // Only a visible entry can be locked. With three columns, all listed, and two hidden, 3
          // − 2 is 1: the last visible one is disabled, while the hidden two can still be brought
          // back. A title that isn't plain text is replaced by `copyTitle`, or else by the key.
          const isVisible = !hiddenKeys.has(key);
          return (
            <MenuEntry
              key={key}
              role="menuitemcheckbox"
              aria-checked={isVisible}
              // A table without columns would show nothing at all.
              disabled={isVisible && columns.length - hiddenCount === 1}
              onClick={() => onToggle(key)}
            >
              <span className="tw:flex tw:items-center tw:gap-2.5">
                <TickMark isTicked={isVisible} />
                {typeof title === "string" ? title : (copyTitle ?? key)}
              </span>
            </MenuEntry>
          );
        })}
      </Menu>
      {hiddenCount > 0 && (
        <CountBadge
          count={hiddenCount}
          tone="accent"
          size="sm"
          className="tw:pointer-events-none tw:absolute tw:-top-1 tw:-right-1"
        />
      )}
    </div>
  );
}
