import { useQuery, type UseQueryResult } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { conciergeWidgetsQuery } from "@/assistant/concierge-widgets";
import { id, record, text } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import type { FieldProps } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";
import type { SelectOption } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";

interface Frame extends Pick<FieldProps<string>, "name" | "label" | "required"> {
  ariaLabel?: string;
}

interface KnownChoiceFieldProps extends Frame {
  options: UseQueryResult<SelectOption[]>;
  /** The choice of none. */
  none?: SelectOption;
  placeholder: string;
  texts: { chosen: string; unavailable: string; loadError: string };
}

/** Chooses among a few records of the brand, and says when the saved one is gone. */
function KnownChoiceField({ options, none, placeholder, texts, ...frame }: KnownChoiceFieldProps) {
  const { t } = useTranslation();
  const { value } = useField<string>(frame.name);
  const known = options.data ?? [];
  const isMissing = !!value && !known.some((option) => option.value === value);
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <SelectField
        {...frame}
        isSearchable
        placeholder={placeholder}
        isLoading={options.isFetching}
        options={[...(none ? [none] : []), ...(isMissing ? [{ value, label: texts.chosen }] : []), ...known]}
      />
      {isMissing && options.isSuccess && <Callout iconName="warning">{texts.unavailable}</Callout>}
      {options.isError && (
        <Callout iconName="warning">
          <p>{texts.loadError}</p>
          <Button variant="tertiary" size="xs" fitContent onClick={() => void options.refetch()}>
            {t("tryAgain")}
          </Button>
        </Callout>
      )}
    </div>
  );
}

const Venue = record({ id, name: text, city: text });

export function VenueSearchField({ brandId, ...frame }: Frame & { brandId: string }) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "settings" });
  const venues = useQuery({
    ...listQuery({ path: `brands/${brandId}/venues`, params: { limit: 100 }, of: Venue }),
    select: (rows) =>
      rows.map((venue) => ({ value: venue.id, label: [venue.name, venue.city].filter(Boolean).join(" · ") })),
  });
  const texts = {
    chosen: t("selectedVenueFallback"),
    unavailable: t("venueUnavailable"),
    loadError: t("venueLoadError"),
  };
  return <KnownChoiceField {...frame} options={venues} placeholder={t("searchVenues")} texts={texts} />;
}

export function ConciergeField({ brandId, name }: { brandId: string; name: string }) {
  const { t } = useTranslation("socialAccounts", { keyPrefix: "settings.concierge" });
  const { value } = useField<string>(name);
  const read = conciergeWidgetsQuery({ kind: "brand", brandId });
  const widgets = useQuery(read);
  const options = useQuery({
    ...read,
    select: (rows) => rows.map((widget) => ({ value: widget.id, label: widget.name || t("unnamed") })),
  });
  const isSwitchedOff = widgets.data?.some(({ id: own, enabled }) => own === value && !enabled);
  const texts = { chosen: t("selectedFallback"), unavailable: t("unavailable"), loadError: t("loadError") };
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <KnownChoiceField
        name={name}
        label={t("label")}
        options={options}
        none={{ value: "", label: t("default") }}
        placeholder={t("search")}
        texts={texts}
      />
      {isSwitchedOff && <Callout iconName="warning">{t("disabled")}</Callout>}
    </div>
  );
}
