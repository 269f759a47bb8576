import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Menu, MenuEntry } from "@/kit/actions/Menu";
import { useElementWidth } from "@/kit/browser/useElementWidth";
import { Icon } from "@/kit/icons/Icon";
import { TabsGroup, type TabsGroupProps } from "@/kit/tabs/TabsGroup";

/** The usual tab's width in pixels. Where they are longer, the strip scrolls a little. */
const TAB_WIDTH = 104;

/** More tabs than one line holds: the last ones wait behind "More", and the chosen one is always on the line. */
export function FoldingTabs<Value extends string>({ tabs, ...strip }: TabsGroupProps<Value>) {
  const { t } = useTranslation();
  const [measure, width] = useElementWidth();
  const places = Math.max(3, Math.floor(width / TAB_WIDTH));
  const room = !width || tabs.length <= places ? tabs.length : places - 1;
  const chosen = tabs.slice(room).filter(({ value }) => value === strip.selectedValue);
  const shown = [...tabs.slice(0, room - chosen.length), ...chosen];
  const folded = tabs.filter((tab) => !shown.includes(tab));

  return (
    <div ref={measure} className="tw:flex tw:items-center tw:gap-1 tw:shadow-[inset_0_-1px_var(--tw-color-line)]">
      <TabsGroup variant="sections" {...strip} tabs={shown} />
      {folded.length > 0 && (
        <Menu
          trigger={
            <Button
              variant="ghost"
              size="sm"
              className="tw:shrink-0 tw:text-ink-soft"
              endIcon={<Icon name="caret-down" size={14} />}
            >
              {t("more")}
            </Button>
          }
        >
          {folded.map(({ value, label, className }) => (
            <MenuEntry key={value} className={className} onClick={() => strip.onChange(value, undefined)}>
              {label}
            </MenuEntry>
          ))}
        </Menu>
      )}
    </div>
  );
}
