/*
 * Builds the choices for who holds a licence, and turns a holder into an option's key and back.
 * Rows from the two collections become options under group headers, after the event itself.
 * `options`, `holderOf` and `nameOf` all rest on the key format that `keyOf` sets, so a change
 * there must be matched in `holderOf`.
 */
import { useTranslation } from "react-i18next";
import { exhibitors } from "@/site/exhibitors";
import { traders as tradersList } from "@/site/traders";
import type { ComplianceDocument } from "./compliance-documents";
import { useCollection } from "../useCollection";

type Holder = Pick<ComplianceDocument, "entityKind" | "entityId">;

/**
 * Without an id just the kind is left: "event" and null give "event " and, trimmed, "event", which
 * is the value of the first option.
 */
const keyOf = ({ entityKind, entityId }: Holder) => `${entityKind} ${entityId ?? ""}`.trim();

/** Who may hold a licence: the event itself, its traders and its exhibitors. */
export function useHolders() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "licences" });
  const traders = useCollection(tradersList).rows.map(({ id, businessName }) => ({
    value: keyOf({ entityKind: "sales_vendor", entityId: id }),
    label: businessName,
  }));
  const stands = useCollection(exhibitors).rows.map(({ id, companyName }) => ({
    value: keyOf({ entityKind: "exhibitor", entityId: id }),
    label: companyName,
  }));
  // A group header is added only when its list has rows, so an empty list leaves no heading
  // behind.
  const options = [
    { value: "event", label: t("theEvent") },
    ...(traders.length ? [{ value: "traders", label: t("traders"), isGroupHeader: true }, ...traders] : []),
    ...(stands.length ? [{ value: "exhibitors", label: t("exhibitors"), isGroupHeader: true }, ...stands] : []),
  ];
  return {
    options,
    keyOf,
    holderOf(key: string): Holder {
      // "exhibitor 7" gives the kind "exhibitor" and the id "7"; "event" has no second part, so
      // its id becomes null. Ids must hold no space, since just the first two parts are kept.
      const [entityKind = "event", entityId = null] = key.split(" ");
      return { entityKind, entityId };
    },
    /** A dash for who has left the lists. */
    nameOf: (holder: Holder) => options.find(({ value }) => value === keyOf(holder))?.label ?? "—",
  };
}
