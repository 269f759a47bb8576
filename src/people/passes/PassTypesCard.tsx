/*
 * Lists the event's pass types with their zones, days and meals, and lets people add, edit and
 * delete them. One collection feeds both the table and the removal. The add button, a click on a
 * row and its menu all set the same `edited` state, which opens PassTypeForm. The removal's dialog
 * has to stay among the card's children, or its question would have nowhere to appear.
 */
import { useState } from "react";
import { comma, sentences } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { useRemoval } from "@/workspace/useRemoval";
import { passTypes, type PassType } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import { useIssuedPasses, usePassSetup } from "./pass-setup";
import { PassTypeForm } from "./PassTypeForm";
import { SetupCard } from "./SetupCard";

export function PassTypesCard() {
  const { t, daysLabel, mealsLabel } = usePassesLabels();
  const list = useCollection(passTypes);
  const { zones } = usePassSetup();
  // Undefined keeps the form closed, "new" opens it for a type yet to be made, and a type opens it
  // on that one.
  const [edited, setEdited] = useState<PassType | "new">();

  const issued = useIssuedPasses();
  const removal = useRemoval(list, ({ name, credentialId }: PassType) => ({
    title: t("setup.deleteTitle", { name }),
    message: sentences(
      t("setup.deleteTypeBody"),
      issued.some((pass) => pass.credentialId === credentialId) && t("badges.printAgain"),
    ),
  }));

  return (
    <SetupCard
      title={t("setup.types")}
      subtitle={t("setup.typesHint")}
      list={list}
      none={t("setup.noTypes")}
      add={t("setup.addType")}
      onAdd={() => setEdited("new")}
      onEdit={setEdited}
      menuOf={(type) => [
        { label: t("actions.edit"), onClick: () => setEdited(type) },
        { label: t("actions.delete"), variant: "danger", onClick: () => removal.remove(type) },
      ]}
      columns={[
        { key: "name", title: t("fields.name"), sortable: true, isPrimaryTextColor: true },
        {
          key: "zones",
          title: t("fields.zones"),
          width: "minmax(180px, 2fr)",
          // Zone ids are text in the collection but numbers in a type. Going through the zones
          // gives their order and passes over ids without a zone: with zones 1, 2 and 3, the ids
          // [3, 9, 1] show the names of 1 and 3.
          value: ({ access }) =>
            zones.flatMap(({ id, name }) => (access.zone_ids.includes(Number(id)) ? name : [])).join(comma()) || "—",
        },
        { key: "days", title: t("fields.days"), value: ({ access }) => daysLabel(access.valid_dates) },
        { key: "meals", title: t("badges.meals"), value: ({ access }) => mealsLabel(access.meals_per_day) || "—" },
      ]}
    >
      {removal.dialog}
      {edited && <PassTypeForm type={edited === "new" ? undefined : edited} onClose={() => setEdited(undefined)} />}
    </SetupCard>
  );
}
