/*
 * Shows the form with which a business applies for a pitch, and sends it. The fees, dates and
 * questions in the loaded form decide which sections appear, and a section without content is left
 * out. Fields write by name into one set of values that starts from EMPTY plus a request key, and
 * a submit hands those values to useWrite, which calls sendApplication with the code and the
 * loaded form. On success the parent gets the applicant's address through onSent; on failure a
 * code picks the message.
 */
import { useState, type ReactNode } from "react";
import { newRequestKey } from "@/kernel/api/request-key";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { isValidEmail } from "@/kit/values/email-address";
import { labelled } from "@/kit/values/labelled";
import { KINDS } from "@/site/trader-kinds";
import type { TradeFee } from "@/site/traders";
import { useVendorLabels } from "@/site/useTraderLabels";
import { FilesField } from "./FilesField";
import { NO_PITCH_FEE, sendApplication, type Application, type TradeApplicationForm } from "./trade-application";
import { TradeApplicationDatesField } from "./TradeApplicationDatesField";
import { TradeApplicationQuestionField } from "./TradeApplicationQuestionField";

/**
 * One number serves both the hint and the limit of the photo field, so what people read and what
 * the field accepts can't drift apart.
 */
const MOST_PHOTOS = 6;

/**
 * The starting value of each field. The request key is left out of the type because it must be
 * made for each mounted form, while this object is shared by all of them. Numbers start as null,
 * which keeps "nothing entered" apart from 0, and the pitch fee starts at the option that stands
 * for none.
 */
const EMPTY: Omit<Application, "requestKey"> = {
  businessName: "",
  contactName: "",
  email: "",
  phone: "",
  kind: "",
  offering: "",
  pitchNeeds: "",
  website: "",
  powerAmps: null,
  needsWater: false,
  pitchFee: NO_PITCH_FEE,
  extras: {},
  answers: {},
  companyFax: "",
  eventIds: [],
  photos: [],
};

/**
 * The code identifies the link when sending. The form is what was loaded for it, and it goes along
 * to sendApplication as well as deciding what is shown.
 */
interface ApplicationFormProps {
  code: string;
  form: TradeApplicationForm;
  /** Told the address that the answer goes to. */
  onSent: (email: string) => void;
}

/**
 * Holds no field values itself: Form does, and passes them to send on submit. The names
 * extras.<id> and answers.<id> tie a fee or a question to its entry in the extras and answers
 * objects of the application.
 */
export function ApplicationForm({ code, form, onSent }: ApplicationFormProps) {
  const { t, kindLabel, money, format } = useVendorLabels();
  // newRequestKey is passed, not called, so React runs it once on mount. Sending again after a
  // failure therefore repeats the same key, and the server can tell a second try from a second
  // application. Calling it during each render and using the result would lose that.
  const [requestKey] = useState(newRequestKey);
  // Three failure codes share this text, because to the applicant a revoked, a stopped and an
  // expired link all mean that applications are closed.
  const closed = t("apply.closedTitle");
  const send = useWrite({
    write: (application: Application) => sendApplication(code, form, application),
    failure: {
      request_key_reused: t("apply.alreadySent"),
      link_revoked: closed,
      link_stopped: closed,
      link_expired: closed,
      version_conflict: t("apply.changed"),
      otherwise: t("errors.generic"),
    },
    // The email field's check trims before it tests, so an address with spaces around it passes.
    // It is trimmed here too, so that the confirmation shows it without them.
    onSuccess: (_, { email }) => onSent(email.trim()),
  });
  // Pitch fees become the options of one select, so a business picks one at most. Extras each get
  // a number field, so several can be taken, in quantities up to 1000.
  const pitches = form.fees.filter(({ kind }) => kind === "pitch");
  const extras = form.fees.filter(({ kind }) => kind === "extra");
  // Joins the parts of a fee into one label. With a share of 10 and a minimum of 5000 cents it has
  // four parts: name, price, share and minimum. Without a share, or with a share of 0, only name
  // and price remain, even if a minimum is set, since a minimum means nothing without its share.
  // The double negation turns 0 and null into false, which the filter then drops.
  const priced = ({ name, priceCents, sharePercent, shareMinCents, currency }: TradeFee) =>
    [
      name,
      money(priceCents, currency),
      !!sharePercent && labelled(t("eventTraders:takings.fields.share"), format.percent(sharePercent)),
      !!sharePercent && !!shareMinCents && labelled(t("fees.shareMin"), money(shareMinCents, currency)),
    ]
      .filter(Boolean)
      .join(" · ");
  const optional = (label: string) => `${label} ${t("apply.optional")}`;

  return (
    <Form
      draftPlace="trade-application"
      className="tw:gap-6"
      initialValues={{ ...EMPTY, requestKey }}
      onSubmit={(application) => send(application)}
    >
      {form.dates.length > 0 && (
        <Section>
          <TradeApplicationDatesField name="eventIds" dates={form.dates} hasFees={form.fees.length > 0} />
        </Section>
      )}
      <Section title={t("apply.business")}>
        <TextField
          name="businessName"
          label={t("fields.businessName")}
          autoComplete="organization"
          required
          maxLength={200}
        />
        <SelectField
          name="kind"
          label={t("fields.kind")}
          placeholder={t("apply.choose")}
          required
          options={KINDS.map((value) => ({ value, label: kindLabel(value) }))}
        />
        <TextAreaField name="offering" label={t("apply.offering")} rows={2} autoResize required maxLength={1000} />
        <TextField name="website" label={optional(t("fields.website"))} inputMode="url" autoComplete="url" />
        <FilesField
          name="photos"
          label={optional(t("apply.photos"))}
          hint={t("apply.photosHint", { count: MOST_PHOTOS })}
          addLabel={t("apply.addPhotos")}
          isForPhotos
          most={MOST_PHOTOS}
        />
      </Section>
      <Section title={t("apply.contact")}>
        <TextField name="contactName" label={t("apply.contactName")} autoComplete="name" required maxLength={200} />
        <FieldRow>
          <TextField
            name="email"
            type="email"
            label={t("fields.email")}
            autoComplete="email"
            required
            check={(email) => !isValidEmail(email.trim()) && t("common:invalidEmail")}
          />
          <TextField name="phone" type="tel" label={optional(t("fields.phone"))} autoComplete="tel" />
        </FieldRow>
      </Section>
      <Section title={t("apply.pitch")}>
        {pitches.length > 0 && (
          <SelectField
            name="pitchFee"
            label={t("fees.pitch")}
            options={[
              { value: NO_PITCH_FEE, label: t("apply.noPitchFee") },
              ...pitches.map((fee) => ({ value: fee.id, label: priced(fee) })),
            ]}
          />
        )}
        <TextAreaField
          name="pitchNeeds"
          label={optional(t("apply.pitchNeeds"))}
          placeholder={t("apply.pitchNeedsPlaceholder")}
          rows={2}
          autoResize
          maxLength={1000}
        />
        <NumberField name="powerAmps" label={optional(t("fields.powerAmps"))} hint={t("fields.powerAmpsHint")} />
        <CheckboxField name="needsWater" label={t("apply.needsWater")} />
      </Section>
      {extras.length > 0 && (
        <Section title={t("fees.extras")}>
          <FieldRow>
            {extras.map((fee) => (
              <NumberField key={fee.id} name={`extras.${fee.id}`} label={priced(fee)} placeholder="0" max={1000} />
            ))}
          </FieldRow>
        </Section>
      )}
      {form.questions.length > 0 && (
        <Section title={t("apply.questions")}>
          {form.questions.map((question) => (
            <TradeApplicationQuestionField key={question.id} question={question} name={`answers.${question.id}`} />
          ))}
        </Section>
      )}
      {/* People and their browsers don't find this field; robots fill it in. */}
      <div hidden>
        <TextField name="companyFax" label={t("apply.companyFax")} />
      </div>
      <SubmitButton>{t("apply.send")}</SubmitButton>
    </Form>
  );
}

/**
 * A card that stacks its fields with even gaps. The title may be left out, as it is for the dates,
 * whose field brings its own label.
 */
const Section = ({ title, children }: { title?: string; children: ReactNode }) => (
  <Card title={title} contentClassName="tw:flex tw:flex-col tw:gap-4">
    {children}
  </Card>
);
