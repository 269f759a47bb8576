/*
 * Makes or changes an offer template, with the offer form's values and field groups plus a name.
 * The values start from the template, else from the deal of a given offer, else blank; in the
 * first two cases applyOfferSource lays the source's terms over `fresh`. On submit, termsToBody
 * picks the terms out again, so fields of a single show, such as performer and show date, aren't
 * sent.
 */
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { TextField } from "@/kit/form/TextField";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { OfferTemplate, type VenueOffer } from "../work/records";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import { DealFields, PaymentFields, ShowFields, WordingFields } from "./deal-fields";
import { applyOfferSource, DEAL, emptyOffer, termsToBody, type OfferFormValues } from "./offer-form";
import { saveTemplate } from "./offers";
import { ToCheckNotice } from "./ToCheckNotice";

interface TemplateDialogProps {
  /** The template that is changed; without it, one is made. */
  template?: OfferTemplate;
  /** The offer whose deal a new template keeps. */
  offer?: VenueOffer;
  onClose: () => void;
}

export function TemplateDialog({ template, offer, onClose }: TemplateDialogProps) {
  const { t } = useTranslation("venueOps");
  const { brandId } = useVenueWork();
  const { currency } = useOpenBrand();
  // A brand without a currency leaves emptyOffer's GBP in place, as spreading a falsy value adds
  // nothing.
  const fresh = { ...emptyOffer, ...(currency && { currency }), name: "" };
  // `toCheck` is emptied because these are the template's own terms, not ones reused for something
  // else. Name and version come from the copy passed in, which needn't be the `template` prop.
  const valuesOf = (copy: OfferTemplate) => ({
    ...fresh,
    ...applyOfferSource(copy, fresh),
    toCheck: {},
    name: copy.name,
    version: copy.version,
  });
  // Its days for paying belong to the show.
  const kept = offer && { ...fresh, ...applyOfferSource({ ...offer, depositDueOn: "", balanceDueOn: "" }, fresh) };
  const save = useVenueWrite({
    write: ({ name, version, ...values }: OfferFormValues & { name: string }, attempt) => {
      const body = { ...termsToBody(values), name: name.trim() };
      // The form's version goes before the prop's, since valuesOf may have filled it from another
      // copy. Without a template the second argument is undefined.
      return saveTemplate(brandId, template && { ...template, version: version ?? template.version }, body, attempt);
    },
    success: t("templates.saved"),
  });
  return (
    <VenueFormDialog
      size="lg"
      title={t(template ? "templates.editTitle" : "templates.addTitle")}
      draftPlace={template && `offer-template/${template.id}`}
      initialValues={template ? valuesOf(template) : (kept ?? fresh)}
      valuesOf={(copy) => valuesOf(parse(OfferTemplate, copy))}
      undivided={[DEAL]}
      onSubmit={save}
      onClose={onClose}
    >
      {offer && <p className="tw:text-ink-soft">{t("templates.saveFromOfferHint")}</p>}
      <TextField name="name" label={t("templates.fields.name")} required={t("templates.errors.name")} isFirst />
      <DealFields />
      <ToCheckNotice />
      <DisclosurePanel title={t("offers.form.parts.show")}>
        <ShowFields />
      </DisclosurePanel>
      <DisclosurePanel title={t("offers.form.parts.payment")}>
        <PaymentFields hasDays={false} />
      </DisclosurePanel>
      <DisclosurePanel title={t("offers.form.parts.wording")}>
        <WordingFields />
      </DisclosurePanel>
    </VenueFormDialog>
  );
}
