/*
 * Supplies the pieces around a list of events: what chooses, counts or creates, and what is shown
 * while it loads, finds nothing or breaks off. None of them holds the choice itself: the selected
 * tab and the switch come in as props, and changes go back through callbacks. The notice of a
 * broken-off list also looks at the connection and asks the list itself to load again.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useIsOnline } from "@/kernel/cache/useIsOnline";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { Icon } from "@/kit/icons/Icon";
import { Spinner } from "@/kit/status/Spinner";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { Toggle } from "@/kit/inputs/Toggle";
import type { EventTab, EventTabName } from "./event-list";
import type { EventList } from "./useEventList";

interface EventTabsProps {
  tabs: readonly EventTab[];
  selected: EventTabName;
  onChange: (tab: EventTabName) => void;
}

/**
 * The label's key is built from the tab's name, so each name in the tabs needs its own "list.tab…"
 * text.
 */
export function EventTabs({ tabs, selected, onChange }: EventTabsProps) {
  const { t } = useTranslation("events");
  return (
    <TabsGroup
      aria-label={t("list.events")}
      selectedValue={selected}
      onChange={onChange}
      tabs={tabs.map(({ name, icon }) => ({
        value: name,
        label: (
          <span className="tw:flex tw:items-center tw:gap-1.5">
            <Icon name={icon} size={15} />
            {t(`list.tab${name}`)}
          </span>
        ),
      }))}
    />
  );
}

/**
 * The text is the same on and off, so only the switch itself shows the state.
 */
export function StatsToggle({ isOn, onChange }: { isOn: boolean; onChange: (isOn: boolean) => void }) {
  const { t } = useTranslation("events");
  const text = t("list.extraStats");
  return <Toggle checked={isOn} onText={text} offText={text} onChange={(_, checked) => onChange(checked)} />;
}

export function CreateEventButton({ to = "/events/new", variant }: { to?: string; variant?: "tertiary" }) {
  const { t } = useTranslation("events");
  return (
    <Button as={Link} to={to} variant={variant} startIcon={<Icon name="plus" />}>
      {t("list.createEvent")}
    </Button>
  );
}

export function NoMatches({ title, onClear }: { title: string; onClear: () => void }) {
  const { t } = useTranslation("events");
  return (
    <EmptyState
      iconName="input-search"
      title={title}
      actions={
        <Button variant="tertiary" onClick={onClear}>
          {t("list.clearFilters")}
        </Button>
      }
    />
  );
}

/**
 * An output element is a polite live region, so a screen reader can announce the text without
 * moving the focus.
 */
export function LoadingLine({ text }: { text: string }) {
  return (
    <output className="tw:flex tw:items-center tw:justify-center tw:gap-2 tw:text-sm tw:text-ink-soft">
      <Spinner size={14} />
      {text}
    </output>
  );
}

/** Says that a list broke off. Without a connection the frame says so already. */
export function IncompleteListNotice({ list }: { list: EventList }) {
  const { t } = useTranslation("events");
  const isOnline = useIsOnline();
  // Without data nothing was listed that could be incomplete, so a first load that fails shows
  // nothing here.
  if (!list.data || !list.isError || !isOnline) return null;
  return (
    <Callout role="alert" iconName="warning">
      {t("list.incomplete")}
      <Button variant="tertiary" size="xs" onClick={list.refetch}>
        {t("common:tryAgain")}
      </Button>
    </Callout>
  );
}
