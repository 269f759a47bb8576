/*
 * Lists the event's departments with their leads and head count, and opens one shared form to add
 * or edit them. The collection hook supplies the rows and the removal, while one state value
 * decides whether the form is shown and for whom. The row menu and the form's delete button both
 * end in the same removal, which closes the form, asks, and only then deletes. Without canManage
 * neither the add button nor the row menus are given, so the list is for reading.
 */
import { useState } from "react";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { StatusDot } from "@/kit/badges/StatusDot";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { runOfShowWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useCollection } from "@/workspace/useCollection";
import { departments as departmentList, type Department } from "../../departments";
import { useShowDayLabels } from "../useShowDayLabels";
import { DepartmentForm } from "./DepartmentForm";

/** The teams on site, and who leads them. */
export function DepartmentsPanel({ canManage }: { canManage: boolean }) {
  const { t, departmentName } = useShowDayLabels();
  const format = useFormat();
  const departments = useCollection(departmentList);
  // Three states in one value: undefined keeps the form closed, "new" opens it blank, and a
  // department opens it for that one.
  const [edited, setEdited] = useState<Department | "new">();
  const question = useConfirm();
  // The form gets no department both when adding and when closed, so the render below tests
  // edited, not this.
  const opened = edited === "new" ? undefined : edited;

  async function remove(department: Department) {
    // The form closes before the question is put, so the two dialogs don't stand over each other.
    // After a "keep" it stays closed.
    setEdited(undefined);
    const request = {
      title: t("departments.removeTitle", { name: departmentName(department) }),
      message: t("departments.removeBody"),
      confirmLabel: t("actions.remove"),
      cancelLabel: t("actions.keep"),
      tone: "danger",
    } as const;
    if (!(await question.confirm(request))) return;
    // The notice waits for the removal to succeed. The empty second handler takes up a rejection,
    // which would otherwise surface as an unhandled one, and shows nothing itself.
    departments.remove(department).then(
      () => notifySuccess(t("toasts.departmentRemoved")),
      () => {},
    );
  }

  return (
    <Card
      icon="people"
      title={t("departments.title")}
      subtitle={t("departments.subtitle")}
      data-walkthrough={runOfShowWalkthrough.anchors.departments}
      rightAction={
        canManage && (
          <Button size="sm" variant="tertiary" onClick={() => setEdited("new")}>
            {t("departments.add")}
          </Button>
        )
      }
    >
      <LoadState of={departments} empty={<p className="tw:text-ink-soft">{t("departments.empty")}</p>}>
        {(rows) => (
          <RecordList>
            {rows.map((department) => {
              const leads = department.members.filter(({ isLead }) => isLead).map(({ name }) => name);
              // An empty member list passes every, so a department with nobody in it is noted as
              // having no lead. A member whose isLead is neither true nor false fails both tests:
              // with that one member leads is empty, this is false, and the row leaves the lead
              // note out.
              const hasNoLead = department.members.every(({ isLead }) => isLead === false);
              return (
                <RecordRow
                  key={department.id}
                  title={
                    <>
                      <StatusDot color={department.colour} className="tw:mr-2.5" />
                      {departmentName(department)}
                    </>
                  }
                  notes={[
                    leads.length
                      ? t("departments.leads", { names: format.and(leads) })
                      : hasNoLead && t("departments.noLead"),
                    t("departments.people", { count: department.members.length }),
                  ]}
                  rowMenu={
                    canManage && [
                      { label: t("actions.edit"), onClick: () => setEdited(department) },
                      { label: t("actions.remove"), variant: "danger", onClick: () => void remove(department) },
                    ]
                  }
                />
              );
            })}
          </RecordList>
        )}
      </LoadState>
      {edited && (
        <DepartmentForm
          department={opened}
          onDelete={() => opened && void remove(opened)}
          onClose={() => setEdited(undefined)}
        />
      )}
      {question.dialog}
    </Card>
  );
}
