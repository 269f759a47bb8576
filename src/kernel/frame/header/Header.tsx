/*
 * Draws the top bar with the open section's name and parents, a menu button on mobile and a slot
 * for page buttons, and puts the section's navigation in a strip below it. Pages don't pass their
 * buttons down: HeaderActions finds the mounted slot and draws them into it through a portal. An
 * event's name is also the switcher to other events, while other kinds show plain text.
 */
import { Menu } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { HomeLink } from "../HomeLink";
import { useFrameNavigation, type Section } from "../navigation/navigation";
import { openDrawer, useSidebarState } from "../sidebar/sidebar-state";
import { Breadcrumbs } from "./Breadcrumbs";
import { EventSwitcher } from "./EventSwitcher";
import { HeaderActionsSlot } from "./header-actions";
import { HeaderNavigation } from "./HeaderNavigation";
import { SectionPicture } from "./SectionPicture";

/** Says where the user is. Outside an event, brand or tour a wide screen needs none: the sidebar says it. */
export function Header({ hasSidebar }: { hasSidebar: boolean }) {
  const { t } = useTranslation("nav");
  const { section } = useFrameNavigation();
  const { isMobile, isDrawerOpen } = useSidebarState();
  // Without the header there is no slot, so buttons that a page gives to HeaderActions aren't
  // shown either. A frame without a sidebar keeps the header, which then carries the home link.
  if (!section && hasSidebar && !isMobile) return null;

  // The strip under the header is hidden while it is empty, so its border doesn't remain when the
  // navigation renders nothing.
  return (
    <>
      <header className="mobile-topbar page-grid tw:sticky tw:top-0 tw:z-(--z-header) tw:flex tw:h-13 tw:shrink-0 tw:items-center tw:gap-2 tw:border-b tw:border-line tw:bg-surface tw:lg:h-14">
        {hasSidebar && isMobile && (
          <Button
            variant="ghost"
            size="icon"
            className="tw:-ml-2 tw:shrink-0"
            aria-label={t("openMenu")}
            aria-controls="sidebar"
            aria-expanded={isDrawerOpen}
            onClick={openDrawer}
            startIcon={<Menu size={20} strokeWidth={1.75} />}
          />
        )}
        {(!section || !hasSidebar) && <HomeLink className="tw:mr-3" />}
        {section && (
          <Breadcrumbs crumbs={section.parents}>
            <SectionName section={section} />
          </Breadcrumbs>
        )}
        <HeaderActionsSlot className="tw:ml-auto tw:flex tw:shrink-0 tw:items-center tw:gap-2" />
      </header>
      {section && (
        <div className="tw:border-b tw:border-line tw:bg-surface tw:empty:hidden">
          <HeaderNavigation />
        </div>
      )}
    </>
  );
}

/** On a phone, the names of a tour's events may differ only at their ends. */
const TWO_LINES = "tw:max-sm:line-clamp-2 tw:max-sm:text-left tw:max-sm:leading-tight tw:max-sm:whitespace-normal";

function SectionName({ section: { kind, id, name, day, imageURL, failure } }: { section: Section }) {
  // An undefined name without a failure is still loading, and a pulsing bar holds its place. After
  // a failure nothing is drawn, so the bar doesn't pulse on.
  if (name === undefined)
    return failure ? null : <span className="tw:h-5 tw:w-44 tw:animate-pulse tw:rounded-tag tw:bg-sunken" />;
  // Only a name without a day may take two lines on a phone; otherwise name and day get one
  // truncated line each. The space between them keeps the two apart when the title is read as
  // text.
  const title = (
    <>
      <SectionPicture name={name} imageURL={imageURL} isEvent={kind === "event"} />
      <span className="tw:flex tw:min-w-0 tw:gap-x-2 tw:max-sm:flex-col tw:sm:items-baseline">
        <span className={cn("tw:truncate tw:font-semibold", !day && TWO_LINES)}>{name}</span>{" "}
        {day && <span className="tw:shrink-0 tw:text-left tw:text-sm tw:text-ink-soft tw:max-sm:truncate">{day}</span>}
      </span>
    </>
  );
  // The switcher brings its keyboard shortcut along, so in this header the shortcut works only
  // once an event's name is known.
  if (kind === "event") return <EventSwitcher eventId={id}>{title}</EventSwitcher>;
  return <span className="tw:flex tw:min-w-0 tw:items-center tw:gap-2 tw:px-1.5">{title}</span>;
}
