/*
 * Edits the locations and the language that an ad account targets, in a dialog with two searchable
 * fields. Saved settings fill the form, and where there are none, defaults follow the interface's
 * language. The settings are stored as paths such as "geoTargetConstants/2276", so each value
 * needs a label: the table of defaults is tried first, then the server's search, then a text with
 * the bare number. `sourceOf` builds that lookup for both fields. The foot of the dialog tells
 * when the settings were last changed and, where the name may be read, by whom.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { membersQuery } from "@/brands/team-service";
import { apiClient } from "@/kernel/api/api-client";
import { readPage } from "@/kernel/api/page";
import { id, record, text, toSnakeCase } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { SearchField, type OptionSource, type SearchOption } from "@/kernel/pickers/SearchSelect";
import { useMay } from "@/kernel/roles/useMay";
import { useAppSelector } from "@/kernel/store/store";
import type { AdNetworkAccount } from "../ads-records";
import { adsPath } from "../ads-service";

/**
 * The fallback for an interface language that the table below lacks. The location comes first and
 * the language second, an order that `defaultNameOf` relies on.
 */
const BRITISH = [2826, 1000] as const;

/** The network's numbers of a location and a language, by the interface's language. */
const adTargetingDefaults: Record<string, readonly [number, number] | undefined> = {
  "en-GB": BRITISH,
  "en-US": [2840, 1000],
  "es-MX": [2484, 1003],
  fr: [2250, 1002],
  de: [2276, 1001],
  id: [2360, 1025],
  ru: [2643, 1031],
  "da-DK": [2208, 1009],
  "nb-NO": [2578, 1013],
  "sv-SE": [2752, 1015],
  "fi-FI": [2246, 1011],
  ja: [2392, 1005],
};

/** Those numbers' names: the platform searches by name, not by number. */
function defaultNameOf(value: string, locale: string): string | undefined {
  // "geoTargetConstants/2276" splits into a kind and the code "2276", which the table holds in
  // place 0 under `de`. That tag's region is DE, so an English interface shows "Germany". A code
  // outside the table gives undefined.
  const [kind, code] = value.split("/");
  // Whatever isn't a location is looked up as a language, in the second place of each pair.
  const [type, place] = kind === "geoTargetConstants" ? (["region", 0] as const) : (["language", 1] as const);
  const tag = Object.keys(adTargetingDefaults).find((each) => adTargetingDefaults[each]?.[place] === Number(code));
  // `maximize` adds the likely region to a tag that has none: `fr` alone has no region to name,
  // but maximized it has FR.
  return tag && new Intl.DisplayNames(locale, { type }).of(new Intl.Locale(tag).maximize()[type]!);
}

const SettingOption = record({ value: id, label: text });

interface Props {
  brandId: string;
  account: AdNetworkAccount;
  onClose: () => void;
}

/** Only those who manage the team may read its names; everybody knows their own. */
function useMemberName(brandId: string, memberId: string | null): string | undefined {
  const user = useAppSelector(({ auth }) => auth.user);
  // The store's id is turned into a string because member ids are compared as strings. A null
  // `memberId` never matches.
  const isUser = !!user && String(user.id) === memberId;
  // No request is made without the permission, without an editor, or for the user's own name,
  // which the store already holds.
  const enabled = useMay("brand.manage") && !!memberId && !isUser;
  const members = useQuery({ ...membersQuery({ scope: "brand", id: brandId }), enabled });
  const member = isUser ? user : members.data?.find((one) => one.id === memberId);
  // Undefined when the member isn't known; the dialog then gives only the time of the last change.
  return member && [member.firstName, member.lastName].join(" ").trim();
}

export function AccountTargetingEditor({ brandId, account, onClose }: Props) {
  const { t, i18n } = useTranslation("ads", { keyPrefix: "accounts.targeting" });
  const format = useFormat();
  const editor = useMemberName(brandId, account.settingsUpdatedByCustomerId);
  const locale = i18n.language;
  const path = adsPath(brandId, `accounts/${account.id}`);
  const [location, language] = adTargetingDefaults[locale] ?? BRITISH;
  const { geoTargetConstants, languageConstant } = account.settings;
  // Saved settings win, and each one that is empty gets its default by itself. With nothing saved
  // and the interface in `de`, the form opens with "geoTargetConstants/2276" and
  // "languageConstants/1001".
  const draft = {
    expectedVersion: account.settingsVersion,
    geoTargetConstants: geoTargetConstants.length ? geoTargetConstants : [`geoTargetConstants/${location}`],
    languageConstant: languageConstant || `languageConstants/${language}`,
  };
  const save = useWrite({
    write: (values: typeof draft, attempt) => apiClient.post(`${path}/settings`, toSnakeCase(values), attempt),
    refreshes: { path: adsPath(brandId, "accounts") },
    success: t("saved"),
  });

  function sourceOf(field: string, shortest: number): OptionSource<SearchOption> {
    async function search(query: string) {
      // Locations need two characters, so a single letter costs no request. Languages have a
      // minimum of 0, so they are searched even before anything is typed.
      if (query.length < shortest) return [];
      const params = { field, query: query.slice(0, 120), locale };
      return readPage(SettingOption, (await apiClient.get(`${path}/setting-options`, { params })).data).rows;
    }
    // The key includes the field and the locale, so the two fields don't share results and a
    // change of language searches anew.
    return {
      key: ["ads", "setting-options", path, field, locale],
      search: async (query) => ({ options: await search(query), hasMore: false }),
      async find(value) {
        const label = defaultNameOf(value, locale);
        // Searching for the value may return other options, so only an exact match is taken.
        const found = label ? undefined : (await search(value)).find((option) => option.value === value);
        // Without any name, "geoTargetConstants/1234" is shown as unnamed with the number 1234, so
        // a saved value never disappears from the field.
        return found ?? { value, label: label ?? t("unnamed", { number: value.split("/").at(-1) }) };
      },
    };
  }

  return (
    <FormDialog title={t("edit")} initialValues={draft} onSubmit={save} onClose={onClose}>
      <SearchField
        name="geoTargetConstants"
        label={t("locations")}
        hint={t("locationsHint")}
        source={sourceOf("geo_target_constants", 2)}
        searchDelay={250}
        isMulti
        required
      />
      <SearchField
        name="languageConstant"
        label={t("language")}
        source={sourceOf("language_constant", 0)}
        searchDelay={250}
        required
      />
      {account.settingsUpdatedAt && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t(editor ? "lastEditedBy" : "lastEdited", { name: editor, time: format.moment(account.settingsUpdatedAt) })}
        </p>
      )}
    </FormDialog>
  );
}
