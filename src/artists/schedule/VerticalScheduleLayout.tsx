/*
 * Puts together the schedule page from the workspace's kinds of event: the stage schedule where it
 * applies, then a section for each list. Items are given their venue and sorted into lists on each
 * render, and the sections read from that map. Selection, form and venue grouping are held here
 * once for all lists, so at most one item panel and one form are open at a time.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { useRemoval } from "@/workspace/useRemoval";
import { useWorkspace } from "@/workspace/useWorkspace";
import { placeOf, programmingItems as itemList, type ProgrammingItemRecord } from "../programming-items";
import { sessions } from "../sessions";
import { stages as stageList } from "../stages";
import { PerformanceSchedule } from "./PerformanceSchedule";
import { itemsByVertical, OTHER, scheduleSections } from "./programme";
import { ProgrammingItemForm } from "./ProgrammingItemForm";
import { ProgrammingItemList } from "./ProgrammingItemList";
import { ProgrammingItemPanel } from "./ProgrammingItemPanel";
import { ScheduleActions } from "./ScheduleActions";

/** The schedule by what kinds of event it is: the sets on its stages, and a list for each of the others. */
export function VerticalScheduleLayout() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { verticals, permissions } = useWorkspace();
  const mayEdit = permissions.canManageSchedule;
  // The stage schedule appears for music, or when no kind has a list. "music" with "conference"
  // gives both the stages and one list; "conference" alone gives only the list.
  const { lists, hasPerformances } = scheduleSections(verticals);
  const items = useCollection(itemList);
  const stages = useCollection(stageList).rows;
  // Stage performances are taken out since they belong to the stage schedule, and the venue is
  // filled in for grouping. An item whose own vertical isn't listed goes to the first list that
  // has its kind: with "conference" and "convention", a panel goes to the first, a photo_op to the
  // second and a screening to `OTHER`.
  const byVertical = itemsByVertical(
    items.rows
      .filter(({ kind }) => kind !== "stage_performance")
      .map((item) => ({ ...item, venueLabel: placeOf(item, stages) })),
    lists,
  );
  // Applies to all lists, though its checkbox stands only in the first section.
  const [isByVenue, setByVenue] = useState(false);
  // Holds ids and not the record, so the panel shows the item as it is now and goes away when the
  // item is no longer in that list.
  const [selected, setSelected] = useState<{ vertical: string; id: string }>();
  // Without an item the form adds a new one to that vertical; undefined means that no form is
  // open.
  const [form, setForm] = useState<{ vertical: string; item?: ProgrammingItemRecord }>();

  // The pattern is anchored at both ends, so only exactly "draft" or "open" counts.
  const toCome = useCollection(sessions).rows.filter(({ status }) => /^(draft|open)$/.test(status));
  // An item without a title is named by its kind. The second sentence is added only if one of the
  // sessions above points to the item, to tell the user that the session stays.
  const removal = useRemoval(items, ({ id, title, kind }: ProgrammingItemRecord) => ({
    title: t("deleteItem.title", { title: title || t(`programmingKinds.${kind}`) }),
    message: sentences(
      t("deleteItem.message"),
      toCome.some(({ programmingItemId }) => programmingItemId === id) && t("deleteItem.sessionStays"),
    ),
    label: t("deleteModal.confirm"),
  }));

  // The `OTHER` section comes last, and only if it has items. It isn't a kind of event, so it has
  // no add button, and editing from it passes the item's own vertical to the form.
  return (
    <DashboardSectionShell actions={<ScheduleActions />}>
      {hasPerformances && <PerformanceSchedule />}
      {[...lists, ...(byVertical.has(OTHER) ? [OTHER] : [])].map((vertical, place) => {
        // A list without items is missing from the map, but its section still shows, with its
        // empty message.
        const shown = byVertical.get(vertical) ?? [];
        // The vertical is compared as well as the id, so the panel opens only in the section where
        // the item was picked.
        const open = selected?.vertical === vertical && shown.find(({ id }) => id === selected.id);
        return (
          <section
            key={vertical}
            className={cn("tw:flex tw:flex-col tw:gap-4", (hasPerformances || place) && "tw:mt-4")}
          >
            <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2">
              <h2 className="tw:grow tw:text-lg tw:font-semibold">
                {t(`programme.${vertical}.title`, { defaultValue: t("views.schedule") })}
              </h2>
              {place === 0 && (
                <TwCheckbox
                  label={t("groupByVenue")}
                  checked={isByVenue}
                  onChange={({ target }) => setByVenue(target.checked)}
                />
              )}
              {mayEdit && vertical !== OTHER && (
                <Button
                  size="sm"
                  variant={hasPerformances || place ? "tertiary" : "primary"}
                  startIcon={<Icon name="plus" size={14} />}
                  onClick={() => setForm({ vertical })}
                >
                  {t("itemForm.add")}
                </Button>
              )}
            </div>
            <LoadState of={items} isEmpty={() => false}>
              {() => (
                <div className="tw:@container">
                  <div
                    className={cn("tw:grid tw:items-start tw:gap-4", open && "tw:@min-[700px]:grid-cols-[1fr_360px]")}
                  >
                    <ProgrammingItemList
                      programmingItems={shown}
                      selectedItemId={open ? open.id : null}
                      onSelectItem={(id) => setSelected({ vertical, id })}
                      groupByVenue={isByVenue}
                      emptyMessage={t(`programme.${vertical}.empty`, { defaultValue: t("genericEmptyDescription") })}
                    />
                    {open && (
                      <ProgrammingItemPanel
                        item={open}
                        onEdit={() => setForm({ vertical: vertical === OTHER ? open.vertical : vertical, item: open })}
                        onDelete={() => removal.remove(open)}
                        onClose={() => setSelected(undefined)}
                      />
                    )}
                  </div>
                </div>
              )}
            </LoadState>
          </section>
        );
      })}
      {form && <ProgrammingItemForm {...form} onClose={() => setForm(undefined)} />}
      {removal.dialog}
    </DashboardSectionShell>
  );
}
