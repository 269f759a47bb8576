/*
 * Lets a form choose a commission structure from a tenant's library, with fixed choices around it.
 * The three components build on each other: the approval picker works out whether an event or the
 * brand is meant, the next one adds the "default" choice with its terms, and the innermost one
 * searches the library. The form receives a plain string.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { SearchField, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { noted } from "@/kit/values/sentences";
import { searchFor } from "@/kit/values/typed-search";
import { parsePromoterCommissionError } from "./commission/commission-failures";
import type { CommissionTenant } from "./commission-paths";
import { commissionDefaultQuery, libraryQuery, structuresQuery } from "./commission/commission-queries";
import type { CommissionStructure } from "./commission/commission-records";
import { describeCommissionTerms, structureName } from "./commission/describe-commission";

const OPTIONS_PER_PAGE = 50;

/**
 * The prefix keeps a structure's id apart from the fixed values "default" and "none".
 */
export const structureOption = (structure: CommissionStructure): SearchOption => ({
  value: `structure:${structure.id}`,
  label: noted(structureName(structure), describeCommissionTerms(structure.terms)),
});

/** The library's active structures, between the fixed choices before and after them. */
export function structureOptions(
  tenant: CommissionTenant,
  leading: SearchOption[] = [],
  trailing: SearchOption[] = [],
): OptionSource<SearchOption> {
  const { key, fetchPage } = structuresQuery(tenant);
  // The fixed choices are merged into the options, so they belong to the key. When a label gains
  // its terms after loading, the list is built anew.
  return {
    key: [...key, leading, trailing],
    async search(search, { page }) {
      const request = { page, pageSize: OPTIONS_PER_PAGE, search, filters: { status: "active" } };
      const { rows, hasMore } = await fetchPage(request, new AbortController().signal);
      // The rows' status is checked again here, so a structure that isn't active is left out even
      // if the page contains it.
      const structures = rows.filter(({ status }) => status === "active").map(structureOption);
      const isFound = searchFor(search);
      const fixed = (choices: SearchOption[]) => choices.filter(({ label }) => isFound(label));
      // With 120 active structures, page 1 has the leading choices and 50 structures, page 2 has
      // 50, and page 3 has 20 and the trailing choices. The fixed ones aren't in the library, so
      // the search text is matched against their labels here.
      const options = [...(page === 1 ? fixed(leading) : []), ...structures, ...(hasMore ? [] : fixed(trailing))];
      return { options, hasMore };
    },
  };
}

interface StructureChoiceFieldProps {
  name: string;
  tenant: CommissionTenant;
  /** Whose texts it takes. */
  texts: "change" | "defaultDialog" | "approval";
  leading: SearchOption[];
  /** The current structure, which may be archived by now. */
  known?: CommissionStructure | null;
  hint?: string;
}

/** The form holds a leading choice's value, "structure:" and an id, or "none". */
export function StructureChoiceField({ name, tenant, texts, leading, known, hint }: StructureChoiceFieldProps) {
  const { t } = useTranslation("promoterCommission");
  const library = useQuery(libraryQuery(tenant));
  // Where commission isn't available the field disappears. After any other error it stays, with a
  // hint that loading failed.
  if (library.isError && parsePromoterCommissionError(library.error).code === "not_available") return null;
  const trailing = [{ value: "none", label: t(`${texts}.none`) }];
  // False while the library loads or when it has active structures. A hint from the caller takes
  // precedence over this one.
  const emptyHint = library.data?.counts.active === 0 && t("change.noStructures");
  return (
    <SearchField
      name={name}
      label={t(`${texts}.label`)}
      hint={library.isError ? t("approval.loadFailed") : (hint ?? emptyHint)}
      source={structureOptions(tenant, leading, trailing)}
      known={[...leading, ...trailing, ...(known ? [structureOption(known)] : [])]}
      isClearable={false}
      wrapLabels
    />
  );
}

/** The commission that a new promoter starts with. Its first value is "default". */
export function CommissionChoiceField(props: { name: string; tenant: CommissionTenant; defaultLabel?: string }) {
  const { defaultLabel, ...field } = props;
  const { t } = useTranslation("promoterCommission", { keyPrefix: "approval" });
  const effective = useQuery(commissionDefaultQuery(field.tenant)).data?.effective;
  const label = effective
    ? t("defaultWith", { terms: describeCommissionTerms(effective.structure?.terms) })
    : t("default");
  const leading = [{ value: "default", label: defaultLabel ?? label }];
  return <StructureChoiceField {...field} texts="approval" leading={leading} hint={t("hint")} />;
}

interface ApprovalPickerProps {
  name: string;
  /** Of the applications. */
  scope: CommissionTenant["scope"];
  eventIds: readonly (string | null)[];
  brandId: string | null;
}

/** Applications to one event get that event's library, all others the brand's. */
export function ApprovalCommissionPicker({ name, scope, eventIds, brandId }: ApprovalPickerProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "approval" });
  // Empty ids drop out and repeats count once: "5", "5" and null leave one event, whose library is
  // used. "5" and "6" leave two, so the brand's is used.
  const events = scope === "event" ? [...new Set(eventIds)].filter(Boolean) : [];
  const [at, id] = events.length === 1 ? (["event", events[0]] as const) : (["brand", brandId] as const);
  // Without an event or brand id there is no library to choose from.
  if (!id) return null;
  // Applications to several events share the brand's library, yet "default" means each event's own
  // default. The label says that instead of quoting the brand's terms.
  const defaultLabel = scope === "event" && at === "brand" ? t("eachEventDefault") : undefined;
  // The key ties the field to its tenant, so another tenant mounts a new one.
  return (
    <CommissionChoiceField key={`${at}/${id}`} name={name} tenant={{ scope: at, id }} defaultLabel={defaultLabel} />
  );
}
