/*
 * Edits the vendor profile of one brand and vendor type. The stored profile is read by a query and
 * cut down to the form's values; a save sends them back, and the answer goes to the cache under
 * the query's key. Service areas have a form and writes of their own and need a profile that
 * exists. Deals and reviews are only shown. The component expects to be mounted anew for another
 * brand or type, which the page does with a key.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { parse, readAnswer } from "@/kernel/api/record";
import { keepAnswer } from "@/kernel/cache/patch";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { UploadField } from "@/kernel/form/upload-fields";
import type { Submission } from "@/kernel/form/useFormState";
import { useWrite } from "@/kernel/form/useWrite";
import { useLocale } from "@/kernel/format/useLocale";
import { currencyOptions } from "@/kernel/places/currency-options";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, SelectField, TagsField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { isValidEmail } from "@/kit/values/email-address";
import { toWebAddress } from "@/kit/values/web-address";
import { ServiceAreasSection } from "./ServiceAreasSection";
import { LISTING_STATUSES, PRICING_UNITS, profilePath, profileQuery, ProfileValues, TEAM_SIZES } from "./vendor";
import { toVendorProfileBody, VendorProfile, VENDORS_PATH } from "./vendor";
import { DealRow, ReviewRow, Rows } from "./vendor-parts";

const STACK = "tw:flex tw:flex-col tw:gap-4";

export function VendorProfileEditor({ brandId, vendorType }: { brandId: string; vendorType: string }) {
  const { t } = useTranslation("marketplace");
  // Kept in a variable because its key is needed twice: to read the profile and to store the
  // answer of a save.
  const query = profileQuery(brandId, vendorType);
  const profile = useQuery(query);
  const save = useWrite({
    // The whole set of values is put, not just what changed. The answer is read as a
    // VendorProfile, wider than the form's values, as the parts below the form need its id, deals
    // and reviews.
    async write(values: ProfileValues, attempt) {
      const answer = await apiClient.put(profilePath(brandId, vendorType), toVendorProfileBody(values), attempt);
      return keepAnswer(query.queryKey, readAnswer(VendorProfile, answer));
    },
    refreshes: { path: VENDORS_PATH },
    success: t("manage.saved"),
    failure: { 409: t("errors.conflict"), otherwise: t("errors.generic") },
  });

  /** After a conflict, of which a toast tells, the form takes what is stored. */
  async function submit(values: ProfileValues, { form, keepEditing }: Submission<ProfileValues>) {
    // Only a 409 is handled here. Any other failure is thrown on to the form, which would
    // otherwise take the submit for a success.
    try {
      await save(values);
    } catch (failure) {
      if (failureStatus(failure) !== 409) throw failure;
      // Catching the conflict makes this function end normally, so the form has to be told that
      // nothing was saved.
      keepEditing();
      // The reset waits for the fresh profile, or it would bring back the outdated values. refetch
      // does not throw by default, so its result is checked: if the profile cannot be read again,
      // the typed values stay.
      if ((await profile.refetch()).isSuccess) form.reset();
    }
  }

  // The draft is kept under the profile's own path, so drafts for two types of one brand stay
  // apart. Service areas sit outside this form because HTML does not allow a form within a form.
  // Without an id there is no path to store areas under, so a card asks for a save first.
  return (
    <LoadState of={profile} failedTitle={t("listing.loadErrorTitle")}>
      {(saved) => (
        <>
          <Form
            initialValues={parse(ProfileValues, saved)}
            draftPlace={profilePath(brandId, vendorType)}
            onSubmit={submit}
          >
            <ProfileFields />
            <SaveBar recordParams={["brand", "type"]} />
          </Form>
          {saved.id ? (
            <ServiceAreasSection profileId={saved.id} />
          ) : (
            <Card title={t("manage.serviceAreas.title")} subtitle={t("manage.serviceAreas.saveFirst")} />
          )}
          <Card title={t("listing.deals")}>
            <Rows empty={t("listing.dealsEmpty")}>
              {saved.deals.map((deal, place) => (
                <DealRow key={place} deal={deal} />
              ))}
            </Rows>
          </Card>
          <Card title={t("listing.reviews")}>
            <Rows empty={t("listing.reviewsEmpty")}>
              {saved.reviews.map((review, place) => (
                <ReviewRow key={place} review={review} />
              ))}
            </Rows>
          </Card>
        </>
      )}
    </LoadState>
  );
}

/**
 * The inputs of the profile form, grouped in cards. No values are passed in: each field finds its
 * own in the surrounding form by name, so the names must match the keys of ProfileValues and the
 * component works only inside that form.
 */
function ProfileFields() {
  const { t } = useTranslation("marketplace");
  // Labels are looked up by group and value, so a value "x" in the group "teamSize" needs the text
  // "teamSize.x".
  const optionsOf = (group: string, values: readonly string[]) =>
    values.map((value) => ({ value, label: t(`${group}.${value}`) }));
  // useCountryOptions and useLocale are hooks called in the middle of the markup, so the fields
  // around them must not be made conditional. A check gives false for a good value and the message
  // for a bad one. Listing status and currency cannot be cleared, while team size, country and
  // pricing unit can, as these may stay unknown.
  return (
    <>
      <Card title={t("listing.about")} contentClassName={STACK}>
        <FieldRow>
          <TextField name="displayName" label={t("manage.displayName")} />
          <SelectField
            name="listingStatus"
            label={t("manage.listingStatus")}
            options={optionsOf("listingStatus", LISTING_STATUSES)}
          />
        </FieldRow>
        <TextField name="headline" label={t("manage.headline")} />
        <TextAreaField name="bio" rows={5} label={t("manage.bio")} />
        <FieldRow>
          <UploadField name="avatarUrl" label={t("manage.avatar")} />
          <UploadField name="coverImageUrl" label={t("manage.coverImage")} />
          <TextField
            name="websiteUrl"
            inputMode="url"
            label={t("manage.website")}
            check={(url) => !toWebAddress(url) && t("manage.websiteInvalid")}
          />
          <TextField
            name="hireContactEmail"
            inputMode="email"
            label={t("manage.hireEmail")}
            check={(email) => !isValidEmail(email) && t("manage.emailInvalid")}
          />
          <NumberField name="yearFounded" label={t("manage.yearFounded")} max={9999} />
          <SelectField
            name="teamSize"
            label={t("manage.teamSize")}
            options={optionsOf("teamSize", TEAM_SIZES)}
            isClearable
          />
        </FieldRow>
      </Card>
      <Card title={t("columns.location")} contentClassName={STACK}>
        <FieldRow className="tw:sm:grid-cols-3">
          <TextField name="locationCity" label={t("manage.city")} />
          <TextField name="locationRegion" label={t("manage.region")} />
          <SelectField
            name="locationCountry"
            label={t("manage.country")}
            options={useCountryOptions()}
            isSearchable
            isClearable
          />
        </FieldRow>
        <ToggleField name="servesRemote" label={t("manage.remote")} />
        <ToggleField name="servesWorldwide" label={t("manage.worldwide")} />
      </Card>
      <Card title={t("listing.services")}>
        <FieldRow>
          <TagsField name="serviceTags" label={t("manage.serviceTags")} />
          <TagsField name="genres" label={t("manage.genres")} />
          <TagsField name="languages" label={t("manage.languages")} />
          <TagsField name="notableClients" label={t("manage.notableClients")} />
          <NumberField name="minLeadTimeDays" label={t("manage.minLeadDays")} />
          <NumberField name="responseTimeHours" label={t("manage.responseHours")} />
        </FieldRow>
      </Card>
      <Card title={t("columns.price")}>
        <FieldRow className="tw:sm:grid-cols-3">
          <NumberField name="pricingFrom" label={t("manage.startingPrice")} decimals={2} />
          <SelectField
            name="pricingCurrency"
            label={t("manage.currency")}
            options={currencyOptions(useLocale())}
            isSearchable
          />
          <SelectField
            name="pricingUnit"
            label={t("manage.pricingUnit")}
            options={optionsOf("pricingUnit", PRICING_UNITS)}
            isClearable
          />
        </FieldRow>
      </Card>
    </>
  );
}
