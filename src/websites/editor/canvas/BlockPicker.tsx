/*
 * Offers the section types in a popover, grouped and searchable by name. The types are narrowed
 * once, by kind of site and by search text, and then spread over the groups in the order of
 * SECTION_GROUPS. A pick only reports the type; adding the section and closing the popover are up
 * to the parent.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { PopoverPanel } from "@/kit/popups/PopoverPanel";
import { searchFor } from "@/kit/values/typed-search";
import { SECTION_GROUPS, SECTION_TYPES, type SectionType } from "../../page/section-types";

interface BlockPickerProps {
  /**
   * Also decides whether the popover is open: null means closed.
   */
  anchor: HTMLElement | null;
  isEventSite: boolean;
  onPick: (blockType: string) => void;
  onClose: () => void;
}

/** Everything that a page can consist of. */
export function BlockPicker({ anchor, isEventSite, onPick, onClose }: BlockPickerProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const [search, setSearch] = useState("");
  const isFound = searchFor(search);
  // Names are translated before the search filter runs, so the search matches what the user reads
  // and not the type's key. Types marked isForEvents are dropped unless the site belongs to an
  // event, whatever is searched for.
  const types = Object.entries<SectionType>(SECTION_TYPES)
    .map(([type, { group, isForEvents }]) => ({ type, group, isForEvents, name: t(`sections.names.${type}`) }))
    .filter(({ isForEvents }) => isEventSite || !isForEvents)
    .filter(({ name }) => isFound(name));
  return (
    <PopoverPanel
      open={!!anchor}
      anchor={anchor}
      onClose={onClose}
      ariaLabel={t("insert.addHere")}
      className="tw:w-96 tw:max-h-[min(70vh,var(--layer-room))]"
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <SearchInput value={search} onChange={setSearch} placeholder={t("insert.search")} />
        {types.length === 0 && <p className="tw:text-ink-soft">{t("insert.noMatch")}</p>}
        {SECTION_GROUPS.map((group) => {
          // A group without a match is left out together with its heading. If no group has one,
          // the message above stands alone. A type whose group is missing from SECTION_GROUPS
          // would not be shown.
          const inGroup = types.filter((each) => each.group === group);
          return (
            inGroup.length > 0 && (
              <section key={group} aria-label={t(`sections.groups.${group}`)}>
                <h3 className="tw:mb-1 tw:text-xs tw:font-semibold tw:text-ink-soft">
                  {t(`sections.groups.${group}`)}
                </h3>
                <ul className="tw:grid tw:grid-cols-2 tw:gap-1">
                  {inGroup.map(({ type, name }) => (
                    <li key={type}>
                      <button
                        type="button"
                        onClick={() => onPick(type)}
                        className="tw:min-h-9 tw:w-full tw:rounded-control tw:border tw:border-line tw:px-2.5 tw:py-1.5 tw:text-left tw:hover:border-line-strong tw:hover:bg-hover"
                      >
                        {name}
                      </button>
                    </li>
                  ))}
                </ul>
              </section>
            )
          );
        })}
      </div>
    </PopoverPanel>
  );
}
