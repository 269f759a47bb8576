/*
 * Lets the user pick the event or brand that a quick action will work on. The action sets the
 * scope and narrows the lists; the tab, period and search text narrow them further into one list
 * of matches, shown in batches. A pick goes to the caller through onPick. Since events and brands
 * load separately, the dialog shows what has arrived and reports loading, failure and partial
 * results around it.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { hasPassed } from "@/kernel/events/event-time";
import { useAppSelector } from "@/kernel/store/store";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { isComposingKey } from "@/kit/browser/composing";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { PosterMark } from "@/kit/event-card/PosterMark";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { posterOf } from "@/events/usePoster";
import { getFilteredRows, inGridOrder } from "@/events/event-list";
import { useEventList } from "@/events/useEventList";
import { searchFor } from "@/kit/values/typed-search";
import { brandsFor, eventsFor, scopeOf, type QuickAction, type Scope, type ScopeItem } from "./quick-actions";
import { TrackingPixelTip } from "./TrackingPixelTip";
import { useQuickActionBrands } from "./useQuickActionBrands";

/**
 * Size of the first batch and of each further one. With 45 matches the list shows 20, then 40,
 * then all, and the button offers 20 and then 5 more before it goes.
 */
const AT_A_TIME = 20;
/**
 * Days ahead that each period covers. Infinity stands for no limit and is handled separately in
 * startsWithin.
 */
const PERIOD_DAYS = { upcoming: Infinity, nextWeek: 7, nextMonth: 30 };
/**
 * Order of the choices in the switch. The periods overlap: an event three days ahead is counted in
 * all three.
 */
const PERIODS = ["upcoming", "nextWeek", "nextMonth"] as const;

/**
 * Asks whether the start will have passed by the moment that many days from now, so 7 days looks
 * 604,800,000 ms ahead. Infinity is answered first, because adding it to the clock gives no usable
 * time. There is no lower bound, so an event that has already begun passes as well.
 */
const startsWithin = (event: EventListItem, days: number) =>
  days === Infinity || hasPassed(event.startDate, event.timezone, Date.now() + days * 86_400_000);

interface ScopePickerProps {
  action: QuickAction;
  onPick: (item: ScopeItem) => void;
  onClose: () => void;
}

export function ScopePicker({ action, onPick, onClose }: ScopePickerProps) {
  const { t } = useTranslation("home", { keyPrefix: "quickActions" });
  const { t: home } = useTranslation("home");
  const navigate = useNavigate();
  const user = useAppSelector((state) => state.auth.user);
  const scope = scopeOf(action);
  const list = useEventList();
  // Brands are of no use to an action for events alone, hence the first argument.
  const brandList = useQuickActionBrands(scope !== "event", "quick-actions", true);
  // Stays undefined until the user presses a tab, which lets the kind below follow the data until
  // then.
  const [chosenKind, setKind] = useState<"event" | "brand">();
  // Stays at upcoming for actions without the period switch, so the filter lets all their events
  // through.
  const [period, setPeriod] = useState<(typeof PERIODS)[number]>("upcoming");
  const [search, setSearch] = useState("");
  const [limit, setLimit] = useState(AT_A_TIME);

  // Kept between renders so that typing in the search box doesn't filter and sort the whole event
  // list again. Until the list arrives, an empty one stands in.
  const events = useMemo(() => inGridOrder(eventsFor(action, list.data ?? [], user)), [action, list.data, user]);
  const brands = brandsFor(action, brandList.brands, user);
  // Without a chosen tab, events come first if there are any; with 0 events and 3 brands the
  // picker opens on brands. As it is derived on each render, it moves over to events that arrive
  // later, but a tab the user has pressed stays.
  const kind = chosenKind ?? (events.length || scope === "event" ? "event" : "brand");
  const within = (days: number) => events.filter((event) => startsWithin(event, days));
  // Tags each match with its _scope, which the rows and the dialogs later use to tell an event
  // from a brand. The period applies to events alone, and brands are searched by display name.
  const found: ScopeItem[] =
    kind === "event"
      ? getFilteredRows(within(PERIOD_DAYS[period]), { search }).map((event) => ({ ...event, _scope: "event" }))
      : brands
          .filter(({ displayName }) => searchFor(search)(displayName))
          .map((brand) => ({ ...brand, _scope: "brand" }));

  // Matters only in the empty state: the user has events, but none that this action offers, so the
  // title says that nothing is upcoming rather than that there are no events yet.
  const areAllOver = action.needsUpcoming && !!list.data?.length;
  // Each list counts only where the scope uses it, so an action for brands doesn't wait for
  // events.
  const isLoading = brandList.isLoading || (scope !== "brand" && list.isArriving);
  const failure = scope !== "event" && brandList.error;
  // An error of the event list is treated as a partial load and gets the general warning. An error
  // of the brand list gets its own message, which takes precedence when both occur.
  const isPartial = brandList.isPartial || (scope !== "brand" && list.isError);
  const prompt = {
    event: action.needsUpcoming ? "chooseUpcomingEvent" : "chooseEventToContinue",
    brand: "chooseBrandToContinue",
    "event-or-brand": "chooseScopeThenPick",
  }[scope];

  // Built ahead of the return to keep the choice between list, loading and empty state below
  // readable. The counts on the tabs and periods ignore the search text, so they don't change
  // while typing. Enter picks an item only when exactly one matches, and not while an input method
  // is composing, where Enter confirms the characters.
  const choice = (
    <>
      <p className="tw:text-ink-soft">
        {t(prompt)}. {action.page && t("willBeRedirected")}
      </p>
      {scope === "event-or-brand" && (
        <TabsGroup
          selectedValue={kind}
          onChange={setKind}
          tabs={[
            { value: "event", label: t("eventsCount", { count: events.length }) },
            { value: "brand", label: t("brandsCount", { count: brands.length }) },
          ]}
        />
      )}
      {action.needsUpcoming && (
        <SegmentedSwitch
          size="small"
          isAutoWidth
          className="tw:max-sm:*:px-1.5"
          value={period}
          onChange={setPeriod}
          options={PERIODS.map((value) => ({
            value,
            label: t(`${value}Count`, { count: within(PERIOD_DAYS[value]).length }),
          }))}
        />
      )}
      <SearchInput
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the dialog is a search
        autoFocus
        placeholder={t(kind === "event" ? "searchEvents" : "searchBrands")}
        value={search}
        onChange={setSearch}
        onKeyDown={(event) =>
          event.key === "Enter" && !isComposingKey(event) && found.length === 1 && found[0] && onPick(found[0])
        }
      />
      <ul className="tw:-mx-2 tw:h-72 tw:overflow-y-auto">
        {found.slice(0, limit).map((item) => (
          <ScopeRow key={item.id} item={item} onPick={onPick} />
        ))}
        {!found.length && <li className="tw:py-10 tw:text-center tw:text-ink-faint">{t("noMatchesFound")}</li>}
      </ul>
      {(isLoading || brandList.isFetchingMore) && (
        <output className="tw:text-sm tw:text-ink-faint">{t("loadingMore")}</output>
      )}
      {found.length > limit && (
        <div className="tw:flex tw:items-center tw:justify-between tw:text-sm tw:text-ink-faint">
          {t("showingOfTotal", { shown: limit, total: found.length, noun: t(`${kind}sNoun`) })}
          <Button variant="tertiary" size="sm" onClick={() => setLimit(limit + AT_A_TIME)}>
            {t("showMoreRemaining", { count: Math.min(AT_A_TIME, found.length - limit) })}
          </Button>
        </div>
      )}
    </>
  );

  // One event or brand is enough to show the choice, even while more are loading. With none,
  // loading comes next, and the empty state appears only when the brands haven't failed, since a
  // failure doesn't prove that there is nothing. The warning sits above whichever is shown.
  return (
    <BaseModal isOpen title={t(`actions.${action.id}.title`)} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        {action.id.endsWith("-pixel") && <TrackingPixelTip />}
        {(failure || isPartial) && (
          <Callout role="alert" iconName="warning">
            {failure ? failureMessage(failure) : t("partialLoadWarning")}
          </Callout>
        )}
        {events.length + brands.length > 0 ? (
          choice
        ) : isLoading || brandList.isFetchingMore ? (
          <LoadingPanel />
        ) : (
          !failure && (
            <QuickActionsEmptyState
              scope={scope}
              title={areAllOver ? home("upcomingEvents.noneTitle") : undefined}
              onCreate={(path) => void navigate(path)}
            />
          )
        )}
      </div>
    </BaseModal>
  );
}

/**
 * One item of the list; the whole row is the button. An event without a poster gets a drawn mark
 * in place of the avatar. Its second line joins the start time and the owner's name, dropping an
 * empty part first so that no separator is left hanging.
 */
function ScopeRow({ item, onPick }: { item: ScopeItem; onPick: (item: ScopeItem) => void }) {
  const { t } = useTranslation("home", { keyPrefix: "quickActions" });
  const format = useFormat();
  // Undefined for a brand, so the checks on it below also narrow the type and keep event details
  // off brand rows.
  const event = item._scope === "event" ? item : undefined;
  return (
    <li>
      <button
        type="button"
        onClick={() => onPick(item)}
        className="tw:flex tw:w-full tw:items-center tw:gap-3 tw:rounded-control tw:p-2 tw:text-left tw:-outline-offset-2 tw:hover:bg-hover"
      >
        {event && !posterOf(event) ? (
          <PosterMark className="tw:size-9 tw:shrink-0 tw:rounded-control tw:text-accent" />
        ) : (
          <InlineAvatar
            name={item.displayName}
            imageUrl={event ? posterOf(event) : item.imageURL}
            size={36}
            shape="rounded"
            ariaHidden
          />
        )}
        <span className="tw:min-w-0 tw:grow">
          <span className="tw:block tw:font-medium tw:wrap-anywhere">{item.displayName}</span>
          {event && (
            <span className="tw:block tw:truncate tw:text-xs tw:text-ink-faint">
              {[format.venueTime(event.startDate, { fallback: "" }), event.owner.displayName]
                .filter(Boolean)
                .join(" · ")}
            </span>
          )}
        </span>
        {event?.pinned && <Badge size="small" text={t("pinned")} />}
      </button>
    </li>
  );
}

interface QuickActionsEmptyStateProps {
  scope: Scope;
  /**
   * Replaces the title that the scope would give, for a user who has events that the action can't
   * use.
   */
  title?: string;
  onCreate: (path: string) => void;
}

/**
 * Offers to create what the scope lacks: an event, a brand or either. With both on offer, the
 * brand button steps back to the tertiary style so that a single primary action remains; alone, it
 * is the primary one.
 */
function QuickActionsEmptyState({ scope, title, onCreate }: QuickActionsEmptyStateProps) {
  const { t } = useTranslation("home", { keyPrefix: "quickActions" });
  return (
    <EmptyState
      iconName={scope === "brand" ? "brands" : "events"}
      title={title ?? t({ event: "noEventsYet", brand: "noBrandsYet", "event-or-brand": "noEventsOrBrandsYet" }[scope])}
      actions={
        <>
          {scope !== "brand" && <Button onClick={() => onCreate("/events/new")}>{t("createEvent")}</Button>}
          {scope !== "event" && (
            <Button variant={scope === "brand" ? "primary" : "tertiary"} onClick={() => onCreate("/brands/new")}>
              {t("createBrand")}
            </Button>
          )}
        </>
      }
    />
  );
}
