/*
 * Gives a list of budget lines its menu, its press handler and its dialogs. Choosing an action
 * sets `opened`, and that state decides which form `dialogs` shows, so the caller must render
 * `dialogs` for anything to appear, the confirmation of a removal included. Planned lines are
 * changed through the budget's own path, while stage, day and hiding are kept in separate records
 * in `budget.places`.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import type { Actions } from "@/kit/actions/Actions";
import { SelectField } from "@/kit/form/fields";
import { useWorkspace } from "../useWorkspace";
import type { BudgetLine } from "./budget-lines";
import { BudgetPlanItemForm } from "./forms";
import type { Budget } from "./useBudget";
import { useBudgetWrite } from "./useBudgetWrite";

/** What can be done with a line, wherever it is shown, with the dialogs for it. */
export function useLineActions(budget: Budget) {
  const { t } = useTranslation("eventBudget");
  const { t: say } = useTranslation("eventManagement", { keyPrefix: "budgetPlan" });
  const { canManage } = useWorkspace();
  const write = useBudgetWrite();
  // Holds the line and the form together, so only one of the two forms can be open at a time.
  const [opened, setOpened] = useState<{ line: BudgetLine; form: "line" | "place" }>();
  const close = () => setOpened(undefined);

  const { rows: places, add, change } = budget.places;
  // A line has no place record until it is first placed or hidden. That first change adds one with
  // empty defaults under the line's id; later ones find it by `lineKey` and pass on the merged
  // record along with the changed values alone.
  function place(line: BudgetLine, values: Partial<(typeof places)[number]>) {
    const known = places.find(({ lineKey }) => lineKey === line.id);
    return known
      ? change({ ...known, ...values }, values)
      : add({ id: "new", version: 0, lineKey: line.id, stageId: null, eventDate: null, isHidden: false, ...values });
  }

  // Only a line with a planned item can be removed here; one that follows from other records has
  // nothing to delete in the plan. The revision goes into the path because a delete carries no
  // attributes.
  function remove({ item }: BudgetLine) {
    if (!item) return;
    const { id, label: name, revision } = item;
    write.start({
      method: "delete",
      path: `plan-items/${id}?expectedRevision=${revision}`,
      notice: t("lineRemoved"),
      confirm: {
        title: say("removeConfirm.title", { name }),
        message: say("removeConfirm.message"),
        confirmLabel: say("removeConfirm.confirm"),
        tone: "danger",
      },
    });
  }

  // Editing and removing are offered only for planned lines, placing and hiding for every line.
  const menuOf = (line: BudgetLine): Actions => [
    line.item && { label: t("edit"), onClick: () => setOpened({ line, form: "line" }) },
    { label: t("place.edit"), onClick: () => setOpened({ line, form: "place" }) },
    {
      label: t(line.isHidden ? "show" : "hide"),
      onClick: () => void place(line, { isHidden: !line.isHidden }),
    },
    line.item && { label: say("removeConfirm.confirm"), variant: "danger", onClick: () => remove(line) },
  ];

  // As others have left it meanwhile.
  const line = budget.lines.find(({ id }) => id === opened?.line.id) ?? opened?.line;
  // Without the right to manage, both handlers are undefined, so nothing opens a form. If the open
  // line has gone from the budget, the line as it was pressed is used, which keeps the form from
  // vanishing while someone types.
  return {
    menuOf: canManage ? menuOf : undefined,
    onOpen: canManage
      ? (pressed: BudgetLine) => setOpened({ line: pressed, form: pressed.item ? "line" : "place" })
      : undefined,
    dialogs: (
      <>
        {write.dialog}
        {line && opened?.form === "place" && (
          <LinePlaceForm line={line} budget={budget} onSave={(values) => place(line, values)} onClose={close} />
        )}
        {line?.item && opened?.form === "line" && (
          <BudgetPlanItemForm item={line.item} currency={budget.eventCurrency} onClose={close} />
        )}
      </>
    ),
  };
}

interface LinePlaceFormProps {
  line: BudgetLine;
  budget: Budget;
  /**
   * A missing key is a field that wasn't touched; null is one that was emptied.
   */
  onSave: (place: { stageId?: string | null; eventDate?: string | null }) => unknown;
  onClose: () => void;
}

/**
 * The fields use "" for no choice, which becomes null on saving. If the user only clears the
 * stage, `onSave` gets a null `stageId` and no `eventDate` at all.
 */
function LinePlaceForm({ line, budget, onSave, onClose }: LinePlaceFormProps) {
  const { t } = useTranslation("eventBudget", { keyPrefix: "place" });
  const format = useFormat();
  return (
    <FormDialog
      size="sm"
      title={t("title", { line: line.label })}
      draftPlace={`budget-line-place/${line.id}`}
      initialValues={{ stageId: line.stageId ?? "", eventDate: line.eventDate ?? "" }}
      // What wasn't touched still follows the schedule.
      onSubmit={({ stageId, eventDate }, { changes }) =>
        onSave({
          ...("stageId" in changes && { stageId: stageId || null }),
          ...("eventDate" in changes && { eventDate: eventDate || null }),
        })
      }
      onClose={onClose}
    >
      <SelectField
        name="stageId"
        label={t("stage")}
        placeholder={t("noStage")}
        isClearable
        options={budget.stages.map(({ id, name }) => ({ value: id, label: name }))}
      />
      <SelectField
        name="eventDate"
        label={t("day")}
        placeholder={t("noDay")}
        isClearable
        options={budget.days.map((day) => ({ value: day, label: format.venueDay(day) }))}
      />
      {line.source.kind.startsWith("artist") && <p className="tw:text-sm tw:text-ink-soft">{t("follows")}</p>}
    </FormDialog>
  );
}
