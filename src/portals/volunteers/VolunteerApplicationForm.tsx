/*
 * Shows the form with which somebody applies to volunteer at an event, and sends it. The loaded
 * form decides which days, roles and questions appear, and draftOf turns it into starting answers,
 * blank or from an earlier application. Form holds the answers from then on, and its current
 * values decide whether the guardian fields show. On submit, send checks the offered days once
 * more, tidies the answers and posts them, after which onSent tells the parent.
 */
import { useState, type ReactNode } from "react";
import { Trans } from "react-i18next";
import { Link } from "react-router";
import { failureCode } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { appConfig } from "@/kernel/config";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useWrite } from "@/kernel/form/useWrite";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, CheckboxGroupField, PhoneField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { isValidEmail } from "@/kit/values/email-address";
import { useVolunteeringLabels } from "@/people/useVolunteeringLabels";
import {
  volunteeringApi,
  type ApplicationForm,
  type ApplicationQuestion,
  type VolunteerApplication,
} from "@/people/volunteering-api";
import { checkStillSo } from "../useLinkAction";

/**
 * Spread over the answers when under_18 isn't ticked. Guardian details typed before the tick was
 * taken away could otherwise go out with the application, though their fields no longer show.
 */
const NO_GUARDIAN = { guardian_name: "", guardian_phone: "", guardian_consent: false };

/** What somebody who was invited back has said before. */
function draftOf({ earlier, roles }: ApplicationForm): VolunteerApplication {
  if (!earlier) return volunteeringApi.emptyApplication;
  // These three have other names in the form, so they are taken out here and put back by hand
  // below. The rest is copied under the same names.
  const { fullName, tshirtSize, preferredRoles, ...same } = earlier;
  // Blanks come first and the earlier answers go over them, so a field that the earlier
  // application lacks still has a starting value. Earlier roles A and B, with B and C on offer
  // now, leave just B.
  return {
    ...volunteeringApi.emptyApplication,
    ...same,
    full_name: fullName,
    tshirt_size: tshirtSize,
    preferred_roles: preferredRoles.filter((role) => roles.includes(role)),
  };
}

interface VolunteerApplicationFormProps {
  formKey: string;
  inviteToken: string;
  form: ApplicationForm;
  onSent: () => void;
}

export function VolunteerApplicationForm({ formKey, inviteToken, form, onSent }: VolunteerApplicationFormProps) {
  const { t, dayLabel, errorText } = useVolunteeringLabels();
  const { days, roles, questions, event, organiser } = form;
  // The function itself is passed, so React calls it for the first render and keeps that key
  // through later ones.
  const [requestKey] = useState(newRequestKey);
  // What was chosen an evening ago may not be offered any more, and then isn't shown either.
  const isOffered = (day: string) => days.includes(day);
  const send = useWrite({
    async write(application: VolunteerApplication) {
      // Awaited before the submit, so a rejection here stops the application from being sent. The
      // callback hands over just the days; roles and questions play no part in it.
      await checkStillSo(volunteeringApi.form(formKey, inviteToken), ({ days: now }) => now);
      // What follows the spread wins over the raw answers. Days and roles are cut down to those in
      // the loaded form, because a draft can hold ones that no longer have a box to untick. While
      // under_18 is ticked, the last spread is of false, which adds nothing.
      return volunteeringApi.submit(
        formKey,
        {
          ...application,
          email: application.email.trim(),
          availability_days: application.availability_days.filter(isOffered),
          preferred_roles: application.preferred_roles.filter((role) => roles.includes(role)),
          ...(!application.under_18 && NO_GUARDIAN),
        },
        inviteToken,
      );
    },
    // Applying counts as over for exactly form_closed or for a code that begins with link_. The $
    // belongs to the first alone. A failure without a code is tested as an empty string, matches
    // neither and gets the general error text.
    failure: (failure) =>
      /^(form_closed$|link_)/.test(failureCode(failure) ?? "")
        ? t("apply.closed", { event: event.name, organiser: organiser?.name ?? "" })
        : errorText(failure),
    onSuccess: onSent,
  });
  // The check on the days goes further than required does: a draft may hold just a day that was
  // withdrawn, which is a choice but has no box on screen. With A and B on offer, a stored C
  // fails, while A with C passes and is sent as A. If no days are offered, the field is left out
  // and none has to be chosen.
  return (
    <Form
      draftPlace="volunteer-application"
      className="tw:gap-6"
      initialValues={{ ...draftOf(form), requestKey }}
      onSubmit={send}
    >
      {({ values }) => (
        <>
          <Section title={t("apply.aboutYou")}>
            <TextField
              name="full_name"
              label={t("apply.fullName")}
              autoComplete="section-own name"
              required
              maxLength={200}
            />
            <FieldRow>
              <TextField
                name="email"
                type="email"
                label={t("apply.email")}
                autoComplete="section-own email"
                required
                check={(email) => !isValidEmail(email.trim()) && t("common:invalidEmail")}
              />
              <PhoneField name="phone" label={t("apply.phone")} autoComplete="section-own tel" />
            </FieldRow>
            <CheckboxField name="age_confirmed" label={t("apply.ageConfirmation")} required={t("apply.tickToApply")} />
            <CheckboxField name="under_18" label={t("apply.under18")} />
            {values.under_18 && (
              <>
                <FieldRow>
                  <TextField name="guardian_name" label={t("apply.guardianName")} required maxLength={200} />
                  <PhoneField
                    name="guardian_phone"
                    label={t("apply.guardianPhone")}
                    autoComplete="section-guardian tel"
                    required
                  />
                </FieldRow>
                <CheckboxField
                  name="guardian_consent"
                  label={t("apply.guardianConsent")}
                  required={t("apply.tickToApply")}
                />
              </>
            )}
          </Section>
          <Section title={t("apply.helping")}>
            {days.length > 0 && (
              <CheckboxGroupField
                name="availability_days"
                label={t("apply.days")}
                required={t("apply.chooseDay")}
                check={(chosen) => !chosen.some(isOffered) && t("apply.chooseDay")}
                options={days.map((day) => ({ value: day, label: dayLabel(day) }))}
              />
            )}
            {roles.length > 0 && (
              <CheckboxGroupField
                name="preferred_roles"
                label={t("apply.roles")}
                options={roles.map((role) => ({ value: role, label: role }))}
              />
            )}
            <TextAreaField name="experience" label={t("apply.experience")} rows={3} autoResize maxLength={5000} />
          </Section>
          {questions.length > 0 && (
            <Section title={t("apply.questions")}>
              {questions.map((question) => (
                <QuestionField key={question.key} question={question} />
              ))}
            </Section>
          )}
          <Section title={t("apply.emergency")} hint={t("apply.emergencyHint")}>
            <FieldRow>
              <TextField name="emergency_contact_name" label={t("apply.emergencyName")} maxLength={200} />
              <PhoneField
                name="emergency_contact_phone"
                label={t("apply.emergencyPhone")}
                autoComplete="section-emergency tel"
              />
            </FieldRow>
          </Section>
          <Section title={t("apply.goodToKnow")}>
            <FieldRow>
              <TextField name="dietary" label={t("apply.dietary")} maxLength={500} />
              <TextField name="tshirt_size" label={t("apply.tshirt")} maxLength={20} />
            </FieldRow>
            <TextField name="how_heard" label={t("apply.howHeard")} maxLength={500} />
          </Section>
          {/* People and their browsers don't find this field; robots fill it in. */}
          <div hidden>
            <TextField name="website" label={t("apply.leaveEmpty")} autoComplete="off" />
          </div>
          <CheckboxField
            name="consent"
            label={
              <Trans
                t={t}
                i18nKey="apply.consent"
                components={{
                  privacy: <Link to={appConfig.PRIVACY_URL} target="_blank" rel="noreferrer" className="tw:link" />,
                }}
              />
            }
            required={t("apply.tickToApply")}
          />
          <SubmitButton>{t("apply.submit")}</SubmitButton>
        </>
      )}
    </Form>
  );
}

/** One of the organiser's own questions. */
function QuestionField({ question }: { question: ApplicationQuestion }) {
  const { t } = useVolunteeringLabels();
  const { key, label, kind, required } = question;
  // The dotted name files the answer under the question's key: a key of tent gives answers.tent.
  const field = { name: `answers.${key}`, label, required, hint: question.private && t("apply.privateAnswer") };
  // An option's text is both what is shown and what is stored, so a reworded option is a different
  // answer.
  const options = question.options.map((value) => ({ value, label: value }));
  if (kind === "choice") return <SelectField {...field} placeholder={t("apply.choose")} options={options} />;
  if (kind === "multi_choice") return <CheckboxGroupField {...field} options={options} />;
  // Every other kind ends up here, so a kind that isn't known above can still be answered as free
  // text.
  return <TextAreaField {...field} rows={2} autoResize maxLength={5000} />;
}

/**
 * Used further up than it is defined, which works because the components read it when they render,
 * after the module has loaded.
 */
const Section = ({ title, hint, children }: { title: string; hint?: string; children: ReactNode }) => (
  <Card title={title} subtitle={hint} contentClassName="tw:flex tw:flex-col tw:gap-4">
    {children}
  </Card>
);
