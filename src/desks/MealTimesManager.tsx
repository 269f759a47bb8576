/*
 * Lists meal times as one card per day and lets managers add, edit and remove them. The rows come
 * from a shared collection, are sorted, then grouped by day, and a single state decides whether
 * the form is open and for which row. The form serves both adding and editing, and returns the
 * version it was opened with so that an edit goes out against what the user saw.
 */
import { useState } from "react";
import { FormDialog } from "@/kernel/form/FormDialog";
import { currentOf } from "@/kernel/lists/current-of";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { RecordList } from "@/kit/display/RecordList";
import { FieldRow } from "@/kit/form/Field";
import { DateField, TimeField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { groupBy } from "@/kit/values/group-by";
import { mealsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { mealTimes, useCrewMealsActions, type MealTime } from "./crew-meals";
import { KitchenMealLine } from "./meals/KitchenMealLine";
import { useCrewMealsLabels } from "./useCrewMealsLabels";

interface MealTimesManagerProps {
  eventId: string;
  canManage: boolean;
  /** Opens the times that fit the shifts. */
  onSuggest: () => void;
  /** Starts a link with which the kitchen sees the counts. */
  onShareKitchen: () => void;
}

/**
 * Compares day and start as one text, so "2031-05-02 08:00" comes before "2031-05-02 12:30", and
 * both before the next day. This matches the order in time as long as days and times are padded to
 * a fixed width: "9:00" would sort after "10:00".
 */
const inOrder = (one: MealTime, other: MealTime) =>
  `${one.eventDay} ${one.startsTime}`.localeCompare(`${other.eventDay} ${other.startsTime}`);

/** When the kitchen serves each day, and how many come. */
export function MealTimesManager({ eventId, canManage, onSuggest, onShareKitchen }: MealTimesManagerProps) {
  const { t, dayLabel } = useCrewMealsLabels();
  const times = useCollection(mealTimes);
  const { removeTime } = useCrewMealsActions(eventId);
  // Undefined keeps the form closed, "new" opens it blank, and a row opens it for editing.
  const [edited, setEdited] = useState<MealTime | "new">();
  const { anchors } = mealsWalkthrough;
  // Waits for the collection to load. An empty list counts as loaded too, because an empty array
  // is truthy.
  useWalkthrough(mealsWalkthrough, { enabled: !!times.data });
  // Sorting happens before grouping, so the rows of each day are already in order of their start.
  // toSorted returns a copy, which leaves the collection's own array untouched. The open form gets
  // its row looked up in the current data rather than the object that was clicked, so it can
  // change while the form is open. Without canManage the list stays readable, and the buttons and
  // row menus are left out.
  return (
    <DashboardSectionShell
      secondaryActions={[
        canManage && {
          label: t("times.shareKitchen"),
          startIcon: "link",
          onClick: onShareKitchen,
          walkthroughId: anchors.kitchenLink,
        },
        canManage && {
          label: t("times.suggest"),
          startIcon: "sparkle",
          onClick: onSuggest,
          walkthroughId: anchors.suggest,
        },
      ]}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setEdited("new")}>
            {t("actions.add")}
          </Button>
        )
      }
    >
      <LoadState
        of={times}
        empty={
          <EmptyState iconName="utensils" title={t("list.emptyTitle")} description={canManage && t("list.emptyBody")} />
        }
      >
        {(rows) => (
          <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough={anchors.days}>
            {[...groupBy(rows.toSorted(inOrder), ({ eventDay }) => eventDay)].map(([day, ofDay]) => (
              <Card key={day} title={dayLabel(day)}>
                <RecordList>
                  {ofDay.map((time) => (
                    <KitchenMealLine key={time.id} meal={time}>
                      {canManage && (
                        <RowMenu
                          name={`${time.name}, ${dayLabel(day)}`}
                          actions={[
                            { label: t("actions.edit"), onClick: () => setEdited(time) },
                            { label: t("actions.remove"), variant: "danger", onClick: () => removeTime.start(time) },
                          ]}
                        />
                      )}
                    </KitchenMealLine>
                  ))}
                </RecordList>
              </Card>
            ))}
          </div>
        )}
      </LoadState>
      {edited && (
        <MealTimeForm eventId={eventId} time={currentOf(times.data, edited)} onClose={() => setEdited(undefined)} />
      )}
      {removeTime.dialog}
    </DashboardSectionShell>
  );
}

/**
 * A missing time means a new one is being added; the title and the action on submit both follow
 * from that.
 */
interface MealTimeFormProps {
  eventId: string;
  time?: MealTime;
  onClose: () => void;
}

function MealTimeForm({ eventId, time, onClose }: MealTimeFormProps) {
  const { t } = useCrewMealsLabels();
  const { addTime, updateTime } = useCrewMealsActions(eventId);
  // The defaults give a new time blank fields. Its version of 0 is never sent, since adding passes
  // on only the input.
  const { id, version = 0, eventDay = "", name = "", startsTime = "", endsTime = "" } = time ?? {};
  // The validation refuses equal times, so 12:00 to 12:00 puts an error on the end, while 22:00 to
  // 01:00 passes this check. Blank fields are skipped here, or two empty times would count as
  // equal; the required fields deal with those.
  return (
    <FormDialog
      title={t(time ? "form.editTitle" : "form.addTitle")}
      initialValues={{ id, version, eventDay, name, startsTime, endsTime }}
      validate={(values) =>
        values.startsTime && values.startsTime === values.endsTime ? { endsTime: t("form.noTime") } : undefined
      }
      onSubmit={({ id: _, version: seen, ...values }) => {
        // The id and version are taken out of the values, so the input holds only what can be
        // edited. The version comes from the form and not from the time prop, which may have been
        // refreshed since: if the form holds 3 and the prop has moved to 4, the update still
        // carries 3. The name loses its outer spaces, so " Lunch " becomes "Lunch".
        const input = { ...values, name: values.name.trim() };
        return time ? updateTime({ time: { ...time, version: seen }, input }) : addTime(input);
      }}
      onClose={onClose}
    >
      <DateField name="eventDay" label={t("form.day")} required />
      <TextField name="name" label={t("form.name")} placeholder={t("form.namePlaceholder")} maxLength={100} required />
      <FieldRow>
        <TimeField name="startsTime" label={t("form.startsAt")} required />
        <TimeField name="endsTime" after="startsTime" label={t("form.endsAt")} required />
      </FieldRow>
    </FormDialog>
  );
}
