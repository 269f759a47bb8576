/*
 * Shows the form for who travels, whom to contact and a few extra wishes, and hands the entries
 * on. The draft supplies the starting values and the list of travellers; edits then live in the
 * form until submitting passes them to onDone, or unmounting with unsaved changes passes them to
 * onLeave. Whether the choice holds a stay decides the fields: a hotel asks for names and one
 * remark per room, anything else also for birthday, gender and travel document. Field names are
 * dotted paths into the draft, so a traveller's place in the list ties the inputs to the right
 * record.
 */
import { useEffect, useEffectEvent, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { Button } from "@/kit/actions/Button";
import { AskOnReload } from "@/kit/form/AskOnReload";
import { Field } from "@/kit/form/Field";
import { DateField, PhoneField, SelectField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Card } from "@/kit/layout/Card";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { isValidEmail } from "@/kit/values/email-address";
import { teamTravelSearchWalkthrough } from "@/kit/walkthrough/definitions/travel";
import type { TravelChoice } from "./choice";
import type { Traveller, TravellersDraft } from "./travellers";

interface TravellersStepProps {
  /**
   * Read as starting values and for the number, rooms and types of travellers; what is typed
   * doesn't change this object here.
   */
  draft: TravellersDraft;
  choice: TravelChoice;
  /** Nobody keeps anything of the draft yet. */
  isNew: boolean;
  onDone: (draft: TravellersDraft) => void;
  /** Gets what was typed when the user goes to another step instead. */
  onLeave: (draft: TravellersDraft) => void;
  /**
   * Gets no values: what was typed reaches the parent through onLeave once the step unmounts.
   */
  onBack: () => void;
}

const grid = "tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2";
/**
 * Each value is both what the draft stores and a translation key, so a new one needs a text in
 * organisationTravel.
 */
const PURPOSES = ["staff", "crew", "artists"] as const;
const GENDERS = ["male", "female"] as const;

/** Who travels, and whom the provider may ask. Documents are kept nowhere on the device. */
export function TravellersStep({ draft, choice, isNew, onDone, onLeave, onBack }: TravellersStepProps) {
  const { t } = useTranslation("organisationTravel");
  const { t: common } = useTranslation();
  const isHotel = !!choice.stay;
  // Beds without an id or a type can't be chosen, and the id! further down relies on this filter.
  // With one usable bed out of two, the length is 1 and the choice isn't shown at all.
  const beds = (choice.stay?.rate.roomDetails?.bedTypes ?? []).filter(({ id, type }) => id !== null && type);
  // Called as a function, not rendered as a component: a component defined in here would be a new
  // type on each render, and its input would remount and lose focus. The check returns false for a
  // valid address and the message otherwise.
  const email = (name: string, required = false) => (
    <TextField
      name={name}
      type="email"
      label={t("email")}
      required={required}
      check={(text) => !isValidEmail(text) && common("invalidEmail")}
    />
  );
  // The lead of a room is the first traveller with its number: rooms 1, 1, 2 make the travellers
  // at index 0 and 2 leads. The index can serve as key because nothing here adds, removes or
  // reorders travellers. Ticked beds are kept in the order of ticking.
  return (
    <Form
      initialValues={draft}
      draftName={false}
      onSubmit={onDone}
      aria-label={t("travellerStep")}
      className="tw:gap-5"
    >
      <Card
        title={t("travellers")}
        subtitle={isHotel ? undefined : t("documentNames")}
        contentClassName="tw:flex tw:flex-col tw:gap-6"
        data-walkthrough={teamTravelSearchWalkthrough.anchors.travellers}
      >
        {draft.travellers.map((traveller, index) => (
          <TravellerFields
            key={index}
            at={`travellers.${index}`}
            traveller={traveller}
            number={index + 1}
            isLead={isHotel && draft.travellers.findIndex(({ room }) => room === traveller.room) === index}
            isHotel={isHotel}
            email={email}
          />
        ))}
      </Card>
      <Card title={t("contact")}>
        <div className={grid}>
          <TextField name="holder.first_name" label={t("first_name")} required />
          <TextField name="holder.last_name" label={t("last_name")} required />
          {email("holder.email", true)}
          <PhoneField name="holder.phone" label={t("phone")} required />
        </div>
      </Card>
      <Card title={t("moreOptions")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <div className={grid}>
          <SelectField
            name="purpose"
            label={t("purpose")}
            isClearable
            options={PURPOSES.map((value) => ({ value, label: t(value) }))}
          />
          <TextField name="voucher" label={t("voucher")} />
        </div>
        {beds.length > 1 && (
          <Field<number[]> name="beds" label={t("beds")}>
            {({ value, set }) => (
              <div className="tw:flex tw:flex-wrap tw:gap-4">
                {beds.map(({ id, type }) => (
                  <TwCheckbox
                    key={id}
                    label={type}
                    checked={value.includes(id!)}
                    onChange={({ target }) =>
                      set(target.checked ? [...value, id!] : value.filter((each) => each !== id))
                    }
                  />
                ))}
              </div>
            )}
          </Field>
        )}
        <TextAreaField name="notes" label={t("notes")} rows={2} />
      </Card>
      <div className="tw:flex tw:flex-wrap tw:justify-between tw:gap-2">
        <Button variant="tertiary" onClick={onBack}>
          {common("back")}
        </Button>
        <SubmitButton>{t("steps.review")}</SubmitButton>
      </div>
      {isNew && <AskOnLeaving />}
      <AskOnReload />
      <KeepTyped onLeave={onLeave} />
    </Form>
  );
}

/**
 * Has to stand inside the Form, whose values it reads, and draws nothing.
 */
function KeepTyped({ onLeave }: Pick<TravellersStepProps, "onLeave">) {
  const { values, isDirty } = useForm<TravellersDraft>();
  // An effect event sees the latest values and isDirty when it is called; a plain closure in the
  // effect below would hold those of the first render. An untouched form reports nothing.
  const leave = useEffectEvent(() => isDirty && onLeave(values));
  // With no dependencies the cleanup runs only on unmount, not after each keystroke. It doesn't
  // ask why the form goes away.
  useEffect(() => () => void leave(), []);
  return null;
}

interface TravellerFieldsProps {
  /**
   * Path of this traveller in the draft, such as "travellers.0", put before each field name.
   */
  at: string;
  traveller: Traveller;
  number: number;
  isLead: boolean;
  isHotel: boolean;
  email: (name: string) => ReactNode;
}

function TravellerFields({ at, traveller, number, isLead, isHotel, email }: TravellerFieldsProps) {
  const { t } = useTranslation("organisationTravel");
  // One date for as long as the fields are mounted, so the birthday's limit doesn't change between
  // renders.
  const [today] = useState(() => new Date());
  // Numbers run through all rooms. With rooms 1, 1, 2 the headings name room 1's lead, traveller 2
  // with the passenger type, then room 2's lead.
  const name = isLead
    ? `${t("roomNumber", { number: traveller.room })} · ${t("leadGuest")}`
    : `${t("travellerNumber", { number })} · ${t(`passengerTypes.${traveller.type}`)}`;
  return (
    <fieldset className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      <legend className="tw:mb-3 tw:text-sm tw:font-medium tw:text-ink-soft">{name}</legend>
      <div className={grid}>
        <TextField name={`${at}.first_name`} label={t("first_name")} required />
        {!isHotel && <TextField name={`${at}.middle_name`} label={t("middle_name")} />}
        <TextField name={`${at}.last_name`} label={t("last_name")} required />
        {isHotel && isLead && <TextField name={`${at}.remarks`} label={t("requests")} />}
        {!isHotel && (
          <>
            <DateField name={`${at}.birthday`} label={t("birthday")} required maxDate={today} />
            <SelectField
              name={`${at}.gender`}
              label={t("gender")}
              required
              options={GENDERS.map((value) => ({ value, label: t(`genders.${value}`) }))}
            />
            {email(`${at}.email`)}
            <PhoneField name={`${at}.phone`} label={t("phone")} />
          </>
        )}
      </div>
      {!isHotel && (
        <DisclosurePanel title={t("travelDocument")}>
          <div className="tw:flex tw:flex-col tw:gap-4">
            <div className={grid}>
              <TextField name={`${at}.document.number`} label={t("document")} />
            </div>
            <RowsField
              name={`${at}.loyalty_programs`}
              newRow={{ airline_code: "", program_number: "" }}
              addLabel={t("addLoyalty")}
            >
              {(row) => (
                <>
                  <TextField name={`${row}.airline_code`} label={t("airline_code")} />
                  <TextField name={`${row}.program_number`} label={t("program_number")} />
                </>
              )}
            </RowsField>
          </div>
        </DisclosurePanel>
      )}
    </fieldset>
  );
}
