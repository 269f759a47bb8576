/*
 * Lets the user move the event to another brand, and warns of what the move changes before it is
 * saved. The saved owner comes from the open event and the chosen one from the form, so the two
 * differ only while a move is pending. A brand made in the dialog goes into the same form field as
 * one picked from the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { brandKeys, useBrands } from "@/kernel/brands/brand-service";
import { CREATE_BRAND } from "@/kernel/brands/brand-actions";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SelectField as CountryField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { sentenceList } from "@/kit/values/sentence-list";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { countryOf, currenciesOf } from "../../form/event-currency";
import { SelectField } from "../../form/fields";
import { useEventFields } from "../../form/useEventFields";
import type { DetailsValues } from "../details-values";
import { payoutCodeOf } from "../payout";

/** The brand that owns the event. Whoever runs it may give the event to another one that they run, or to a new one. */
export function BrandField() {
  const { t } = useTranslation("events", { keyPrefix: "onlineEventForm" });
  const { owner } = useOpenEvent();
  const { values, updateField } = useEventFields<DetailsValues>();
  const isStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  const [isCreating, setCreating] = useState(false);
  // Until the brands have loaded, this list is empty. Somebody who isn't staff then sees just the
  // present owner, with no button to create a brand, unless the event has no owner.
  const run = (useBrands().data ?? []).filter((brand) => isStaff || brand.isOwner || brand.isAdmin);
  // Whoever is on the event's team alone can't take it away from its brand.
  const canMove = isStaff || !owner.id || run.some(({ id }) => id === owner.id);
  // The present owner is left out because it is put in front of the options below, where it would
  // otherwise appear twice. Without the right to move the event, it is the only option.
  const others = canMove ? run.filter(({ id }) => id !== owner.id) : [];
  // Undefined while the form still holds the saved owner, and also for an id that the list doesn't
  // contain yet. The hint then stays away.
  const chosen = others.find(({ id }) => id === values.owner);
  // A brand's team runs its sub-brands, too.
  const leavesFamily = chosen?.parent?.id !== owner.id;
  // Staff choose among everybody's brands, where names repeat.
  const options = [owner, ...others].map(({ id, displayName }) => ({
    value: id,
    label: isStaff ? `${displayName} (${id})` : displayName,
  }));

  // Suppose brand 5 owns the event. Choosing a brand whose parent is 5 brings at most the payment
  // and promoter notes, while one with another parent, or none, adds the two notes on changing
  // brands. If the event's owner id is undefined and the chosen brand has no parent, the two ids
  // compare as equal and those notes don't show.
  return (
    <>
      <FormControl
        hint={
          chosen &&
          sentenceList(
            "",
            values.flagPaymentDetails &&
              t("accountStays", { account: values.accountName || values.accountNumber || owner.displayName }),
            owner.flagEnablePromoterCommission && t("promotersMayLose"),
            leavesFamily && t("brandChanged", { brand: owner.displayName }),
            leavesFamily && t("brandKeeps"),
          )
        }
      >
        <div className="tw:flex tw:items-start tw:gap-2">
          <SelectField
            name="owner"
            label={t("brand")}
            placeholder={t("selectBrand")}
            options={options}
            required
            isSearchable={options.length > 8}
            className="tw:grow"
            onChange={(id) => updateField("owner", id)}
          />
          {canMove && (
            <Button
              variant="tertiary"
              className="tw:mt-6 tw:shrink-0"
              startIcon={<Icon name="plus" size={16} />}
              onClick={() => setCreating(true)}
            >
              {t("createBrand")}
            </Button>
          )}
        </div>
      </FormControl>
      {isCreating && (
        <NewBrandDialog
          country={values.country}
          onCreated={({ id }) => updateField("owner", id)}
          onClose={() => setCreating(false)}
        />
      )}
    </>
  );
}

interface NewBrandDialogProps {
  country: string;
  onCreated: (brand: Brand) => void;
  onClose: () => void;
}

/**
 * The brand is created as soon as this dialog is submitted, but the event only gets the new id as
 * a form value and moves when its own form is saved.
 */
function NewBrandDialog({ country, onCreated, onClose }: NewBrandDialogProps) {
  const { t } = useTranslation("events");
  // Starts with the country of the event. One that countryOf doesn't know leaves the field empty,
  // and since it is required, the user has to choose.
  const initialValues = { displayName: "", country: countryOf(country)?.cca2 ?? "" };
  const create = useWrite({
    write({ displayName, country: code }: typeof initialValues, attempt) {
      // The dialog doesn't ask for a currency. It follows the country chosen here, and a country
      // with several gets the first one listed.
      const place = { country: payoutCodeOf(code), currency: currenciesOf(code)[0] };
      return CREATE_BRAND({ displayName: displayName.trim(), ...place }, attempt);
    },
    refreshes: { queryKey: brandKeys.list },
    onSuccess: onCreated,
  });
  // As this dialog is rendered within the event's form, its submit event also reaches EventForm,
  // which passes over it because the target is another form.
  return (
    <FormDialog
      size="sm"
      title={t("details.createBrand")}
      submitLabel={t("details.createBrand")}
      initialValues={initialValues}
      onSubmit={create}
      onClose={onClose}
    >
      <TextField name="displayName" label={t("details.brandName")} required isFirst />
      <CountryField name="country" label={t("common:country")} options={useCountryOptions()} isSearchable required />
    </FormDialog>
  );
}
