/*
 * Lets the days of the replies list be set and downloads the matching replies as a file. The days
 * belong to the parent and go back to it through onDays, so list and file share them, while the
 * choice of form is kept here and narrows the file alone. Filters and form are joined into one
 * request, which both the first download and a new try receive.
 */
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { FORM_BLOCK_TYPES } from "../page/form-questions";
import { useSiteForms } from "./useSiteForms";
import { useSubmissionsExport } from "./useSubmissionsExport";

interface DownloadRepliesProps {
  brandId: string;
  siteId: string;
  /** What the list beside it shows. */
  filters: Record<"status" | "from" | "to", string>;
  onDays: (days: { from?: string; to?: string }) => void;
}

/** The days whose replies are shown, and those replies as a file. */
export function DownloadReplies({ brandId, siteId, filters, onDays }: DownloadRepliesProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "submissions" });
  const id = useId();
  const forms = useSiteForms(brandId, siteId);
  const { download, tryAgain, isPreparing, failure } = useSubmissionsExport(brandId, siteId);
  const [chosen, setChosen] = useState("");

  const { from, to } = filters;
  // Days are compared as text, which works because year, month and day stand in that order:
  // "2027-01-10" > "2027-01-04". With one end left open there is nothing to compare.
  const isReversed = !!from && !!to && from > to;
  // Each option carries its own part of the request in `of`: nothing for all forms, a type for
  // every form of a kind, or a block for one form on one page.
  const options = [
    { value: "", label: t("download.allForms"), of: {} },
    ...FORM_BLOCK_TYPES.map((type) => ({
      value: type,
      label: t(`download.everyForm.${type}`),
      of: { form_type: type },
    })),
    ...forms.sections.map(({ blockId, formType, pageTitle }) => ({
      value: blockId,
      label: t("download.formOnPage", { form: t(`formTypes.${formType}`), page: pageTitle }),
      of: { block_id: blockId },
    })),
  ];
  // A chosen form that is no longer among the options falls back to the first one, all forms.
  const form = options.find(({ value }) => value === chosen) ?? options[0]!;
  // Empty filters are dropped and not sent as blanks. With status "read", no days and the type
  // "contact_form" chosen, what is wanted is { status: "read", form_type: "contact_form" }.
  const given = Object.fromEntries(Object.entries(filters).filter(([, value]) => value));
  const wanted = { ...given, ...form.of };

  // The picker's text is cut to its first ten characters, so "2027-01-04 12:00:00" is kept as
  // "2027-01-04". Only the changed end is passed on, under its own name.
  const day = (name: "from" | "to") => (
    <FormControl label={t(`download.${name}`)} htmlFor={`${id}-${name}`}>
      <DatePicker
        id={`${id}-${name}`}
        value={filters[name]}
        showTimeSelect={false}
        isClearable
        onChange={(text) => onDays({ [name]: text.slice(0, 10) })}
      />
    </FormControl>
  );
  return (
    <section aria-label={t("download.title")} className="tw:flex tw:flex-col tw:gap-3">
      <h3 className="tw:text-sm tw:font-semibold">{t("download.title")}</h3>
      <div className="tw:grid tw:grid-cols-2 tw:gap-3">
        {day("from")}
        {day("to")}
      </div>
      {isReversed && (
        <Callout role="alert" iconName="warning">
          {t("download.datesOrder")}
        </Callout>
      )}
      <div className="tw:grid tw:grid-cols-[1fr_auto] tw:items-end tw:gap-3">
        <FormControl label={t("download.form")} htmlFor={`${id}-form`}>
          <Select id={`${id}-form`} options={options} value={form} onChange={(next) => setChosen(next?.value ?? "")} />
        </FormControl>
        <Button
          variant="tertiary"
          startIcon={<Icon name="download" size={16} />}
          disabled={isReversed || isPreparing}
          onClick={() => download(wanted)}
        >
          {t("download.action")}
        </Button>
      </div>
      {forms.isPartial && <p className="tw:text-xs tw:text-ink-soft">{t("download.formsPartial")}</p>}
      <p className="tw:text-xs tw:text-ink-soft">{t("download.viewHint")}</p>
      {isPreparing && <output className="tw:text-sm">{t("download.preparing")}</output>}
      {failure && (
        <Callout role="alert" iconName="warning">
          <p>{t(`download.${failure}`)}</p>
          <Button variant="tertiary" size="xs" disabled={isReversed} onClick={() => tryAgain(wanted)}>
            {t("download.tryAgain")}
          </Button>
        </Callout>
      )}
    </section>
  );
}
