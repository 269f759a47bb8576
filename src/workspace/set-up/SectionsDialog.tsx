/*
 * Lists the sections this user can open, by group or by search, with a link, a pin and, for those
 * who run the event, a tick for the shared list. Ticks and pins are read from the loaded overview
 * and written through two separate saves: ticks go to the event's set-up, pins to the user's
 * profile. The dialog keeps no state but the search text, so what a row shows follows the
 * overview.
 */
import { Pin, PinOff } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { computeVisibleSections } from "../frame/visible-sections";
import { useOpenableSections } from "../frame/useOpenableSections";
import { useSectionList } from "../frame/useSectionList";
import { useSaveSetup, useUpdateOpsweaveMe } from "../frame/overview-writes";
import { sectionAddress, type SectionKey } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { sectionSearch } from "./section-search";

/** Finds any section, and arranges which of them the lists show. */
export function SectionsDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventOps");
  const { eventId, sectionName } = useWorkspace();
  const { overview } = useSectionList();
  const available = useOpenableSections();
  const saveSetup = useSaveSetup();
  const saveProfile = useUpdateOpsweaveMe();
  const navigate = useNavigate();
  const [search, setSearch] = useState("");

  // Until the overview is there, or when it has no profile, nothing counts as pinned and the ticks
  // stay hidden.
  const { pinnedSections: pinned = [], runsEvent } = overview?.me ?? {};
  // Taking `me` out leaves this user's own settings aside, so a tick tells what the team's list
  // shows and not what this person's does.
  const ofTeam = computeVisibleSections(available, overview && { ...overview, me: null }, null).main;
  // Without an overview the grouping doesn't depend on the event's settings, so a section hidden
  // from the list can still be found and ticked here.
  const { top, groups } = computeVisibleSections(available, null, null);
  const blocks = [
    { name: t("more.everyday"), keys: top },
    ...groups.map(({ group, tabs }) => ({ name: t(`groups.${group}`), keys: tabs })),
  ];
  const choices = blocks.flatMap(({ keys }) => keys.map((key) => ({ key, label: sectionName(key) })));
  // A section can also be found by its other names, which the translation holds as one text parted
  // by commas. The order of the result matters, as Enter opens the first.
  const found = sectionSearch(choices, search, ({ key }) => t(`otherNames.${key}`).split(","));

  function openFirst(): void {
    // With nothing found, Enter leaves the dialog open.
    if (!found[0]) return;
    onClose();
    void navigate(sectionAddress(eventId, found[0].key));
  }

  // Serves both the groups and the search results. A tick sends just its own key, as showSections
  // or hideSections, while a pin sends the whole new list: with tasks pinned, pinning kit saves
  // tasks, then kit.
  function rowOf(key: SectionKey) {
    const section = sectionName(key);
    const isPinned = pinned.includes(key);
    const PinIcon = isPinned ? PinOff : Pin;
    return (
      <li key={key} className="tw:flex tw:min-h-9 tw:items-center tw:gap-3 tw:pointer-coarse:min-h-11">
        {runsEvent && (
          <TwCheckbox
            aria-label={t("more.inList", { section })}
            checked={ofTeam.includes(key)}
            onChange={({ target }) => saveSetup.start({ [target.checked ? "showSections" : "hideSections"]: [key] })}
          />
        )}
        <Link
          to={sectionAddress(eventId, key)}
          onClick={onClose}
          className="tw:min-w-0 tw:grow tw:font-medium tw:hover:underline"
        >
          {section}
        </Link>
        {overview?.me && (
          <Button
            variant="ghost"
            size="icon-compact"
            aria-label={t(isPinned ? "more.unpin" : "more.pin", { section })}
            onClick={() =>
              saveProfile.start({
                pinnedSections: isPinned ? pinned.filter((each) => each !== key) : [...pinned, key],
              })
            }
          >
            <PinIcon size={16} className={isPinned ? "tw:text-accent" : "tw:text-ink-faint"} />
          </Button>
        )}
      </li>
    );
  }

  // Results take the place of the groups from two characters on, not counting spaces at the ends:
  // "a " still shows the groups.
  return (
    <BaseModal isOpen destroyOnClose title={t("more.title")} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-ink-soft">{t(runsEvent ? "more.hintForAll" : "more.hint")}</p>
        <SearchInput
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- whoever opens this dialog looks for something
          autoFocus
          value={search}
          onChange={setSearch}
          placeholder={t("more.search")}
          onKeyDown={(event) => event.key === "Enter" && !isComposingKey(event) && openFirst()}
        />
        {search.trim().length > 1 ? (
          <>
            <ul className="tw:empty:hidden">{found.map(({ key }) => rowOf(key))}</ul>
            {!found.length && <p className="tw:text-ink-soft">{t("more.none")}</p>}
          </>
        ) : (
          blocks.map(({ name, keys }) => (
            <section key={name}>
              <h3 className="tw:text-xs tw:font-medium tw:text-ink-faint">{name}</h3>
              <ul>{keys.map(rowOf)}</ul>
            </section>
          ))
        )}
      </div>
    </BaseModal>
  );
}
