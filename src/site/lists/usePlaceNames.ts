import { useTranslation } from "react-i18next";
import { programmingItems } from "@/artists/programming-items";
import { stages } from "@/artists/stages";
import { useCollection } from "@/workspace/useCollection";
import type { AnyRow } from "./plans";

/** What something at the event can be for: all of it, a stage, or an item of the programme. */
export function usePlaceNames() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const options = [
    { value: "event:", label: t("wholeEvent") },
    ...useCollection(stages).rows.map(({ id, name }) => ({ value: `stage:${id}`, label: name })),
    ...useCollection(programmingItems)
      .rows.filter(({ title }) => title)
      .map(({ id, title }) => ({ value: `programming_item:${id}`, label: title })),
  ];
  const keyOf = ({ entityKind, entityId }: Pick<AnyRow, string>) => `${String(entityKind)}:${String(entityId ?? "")}`;
  return {
    options,
    keyOf,
    nameOfPlace: (row: AnyRow) => options.find(({ value }) => value === keyOf(row))?.label ?? "—",
  };
}
