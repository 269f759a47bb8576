import { useState } from "react";
import { useTranslation } from "react-i18next";
import { EventField } from "@/kernel/pickers/EventPicker";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { AudienceEditor } from "../../AudienceEditor";
import { EmailContentFields, SmsBodyField } from "../../content-fields";
import { DesignPicker } from "../../DesignPicker";
import { asBlocks, contentOfTemplate } from "../templates/template-rules";
import { TemplatePickerDialog } from "../templates/TemplatePickerDialog";
import { VisualBuilder } from "../VisualBuilder";
import type { CampaignDraft } from "./campaign-draft";
import { focusOrin } from "./OrinPanel";

const FIELDS = "tw:flex tw:flex-col tw:gap-4";

interface MessageFieldsProps {
  brandId: string;
  savedBody: string;
  readOnly: boolean;
}

export function MessageFields({ brandId, savedBody, readOnly }: MessageFieldsProps) {
  const { t } = useTranslation("messaging");
  const { values, patch } = useForm<CampaignDraft>();
  const { confirm, dialog } = useConfirm();
  const [isPicking, setPicking] = useState(false);
  const { eventId, channel, purpose, designId, audience } = values;
  const isVisual = !!values.designDocument;
  const content = { hasEvent: !!eventId, readOnly, isDraft: true };

  async function switchEditor(toVisual: boolean) {
    if (toVisual === isVisual) return;
    if (toVisual) return patch({ designDocument: asBlocks(values.body) });
    const question = {
      title: t("builder.toPlainTitle"),
      message: t("builder.toPlainMessage"),
      confirmLabel: t("builder.toPlain"),
    };
    if (await confirm(question)) patch({ designDocument: null, body: savedBody });
  }

  return (
    <div className={FIELDS}>
      <Card title={t("editor.about")} contentClassName={FIELDS}>
        <FieldRow>
          <TextField
            name="name"
            label={t("editor.name")}
            hint={t("editor.nameHint")}
            maxLength={255}
            disabled={readOnly}
          />
          <EventField
            name="eventId"
            label={t("editor.event.label")}
            hint={t(
              channel === "sms" && purpose === "service" && !eventId ? "editor.event.required" : "editor.event.hint",
            )}
            placeholder={t("editor.event.none")}
            brandId={brandId}
            isClearable
            disabled={readOnly}
            // Ticket types and add-ons are one event's.
            onChange={() => patch({ audience: { ...audience, ticketTypeIds: [], addOnIds: [] } })}
          />
          <SelectField
            name="channel"
            label={t("editor.channel.label")}
            options={["email", "sms"].map((value) => ({ value, label: t(`channel.${value}`) }))}
            disabled={readOnly}
          />
          <SelectField
            name="purpose"
            label={t("editor.purpose.label")}
            hint={t(`editor.purpose.hint.${purpose}`)}
            options={["service", "marketing"].map((value) => ({ value, label: t(`purpose.${value}`) }))}
            disabled={readOnly}
          />
        </FieldRow>
      </Card>
      <Card title={t("editor.audience.title")} contentClassName={FIELDS} data-walkthrough="messaging-composer-audience">
        <AudienceEditor {...{ brandId, eventId, channel, purpose, readOnly }} />
      </Card>
      <Card
        title={t("editor.message")}
        contentClassName={FIELDS}
        rightAction={
          !readOnly && (
            <Button variant="tertiary" size="sm" onClick={() => setPicking(true)}>
              {t("builder.useTemplate")}
            </Button>
          )
        }
      >
        {channel === "sms" ? (
          <SmsBodyField {...content} />
        ) : (
          <>
            {!readOnly && (
              <SegmentedSwitch
                ariaLabel={t("builder.modeLabel")}
                className="tw:self-start"
                options={[
                  { value: true, label: t("builder.visual") },
                  { value: false, label: t("builder.plain") },
                ]}
                value={isVisual}
                onChange={(toVisual: boolean) => void switchEditor(toVisual)}
              />
            )}
            <EmailContentFields {...content} showBody={!isVisual} />
            <DesignPicker {...{ brandId, designId, readOnly }} onChange={(id) => patch({ designId: id })} />
            {isVisual && (
              <VisualBuilder
                {...{ brandId, eventId, designId, purpose, readOnly }}
                onStartFromTemplate={() => setPicking(true)}
                onAskOrin={focusOrin}
              />
            )}
          </>
        )}
      </Card>
      {dialog}
      {isPicking && (
        <TemplatePickerDialog
          {...{ brandId, eventId, channel }}
          onPick={(template) => patch(contentOfTemplate(template))}
          onClose={() => setPicking(false)}
        />
      )}
    </div>
  );
}
