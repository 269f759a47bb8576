/*
 * Draws the fields of a membership for both creating and editing one. It holds no state and sends
 * nothing itself: the page around it hands in the starting values and the submit handler, and the
 * form passes them to the fields by name. The open event supplies the currency and the id that the
 * ticket rows need.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Form, type FormProps } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { CreateBar } from "@/kernel/form/CreateBar";
import { SaveBar } from "@/kernel/form/SaveBar";
import { UploadField } from "@/kernel/form/upload-fields";
import { FieldRow } from "@/kit/form/Field";
import { NumberField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { DEFAULT_CURRENCY } from "../form/figures";
import { AdditionalItemsCard, TicketRowsCard } from "./membership-rows";
import type { MembershipValues } from "./memberships";

/**
 * The page decides whether a draft is kept by handing in `draftPlace`; the editing page does, the
 * creating one doesn't.
 */
type Props = Pick<FormProps<MembershipValues>, "initialValues" | "onSubmit" | "draftPlace"> & {
  isNew?: boolean;
  /** Stands above the bar that saves. */
  children?: ReactNode;
};

/**
 * `isNew` changes nothing but the bar at the end. `children` are drawn inside the form, which is
 * what lets a notice placed there reach the form's values.
 */
export function CreateMembershipForm({ isNew, children, ...form }: Props) {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  return (
    <Form {...form}>
      <Card title={t("common:details")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <TextField name="name" label={t("common:name")} required />
        <TextAreaField name="description" label={t("common:description")} />
        <FieldRow>
          <MoneyField
            name="faceValue"
            label={t("membership.faceValue")}
            currency={event.currency?.currency || DEFAULT_CURRENCY}
            required
          />
          <NumberField name="duration" label={t("membership.durationMonths")} min={1} required />
        </FieldRow>
        <UploadField name="imageUrl" label={t("membership.uploadImage")} />
      </Card>
      <TicketRowsCard eventId={event.id} name="base" />
      <TicketRowsCard eventId={event.id} name="guests" />
      <AdditionalItemsCard />
      {children}
      {isNew ? <CreateBar>{t("common:save")}</CreateBar> : <SaveBar saveLabel={t("common:save")} />}
    </Form>
  );
}
