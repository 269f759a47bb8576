/*
 * Shows the dialog that adds or edits an idea of a content plan, and deals with somebody else
 * having changed or deleted it meanwhile. An update that throws `IdeaTaken` with a latest version
 * puts that version into the form, while the user's own changes move to `typed`, which
 * `TypedBefore` shows with a button to take them back. Without a latest version the idea is gone,
 * and the next submit creates it anew. `item`, `typed` and `isGone` hold where this stands between
 * two submits.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import type { Submission } from "@/kernel/form/useFormState";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FieldRow } from "@/kit/form/Field";
import { DateField, MultiSelectField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { AssigneeField } from "../work/AssigneeField";
import { IDEA_LIMITS, PLAN_PHASES } from "./content-assistant";
import { MEDIA_KINDS } from "../media-kinds";
import type { ContentPlanDetail, ContentPlanItem, ContentPlanItemInput } from "./content-plan";
import type { PlanAddress } from "./plan-cache";
import { IdeaTaken, usePlanItemCreate, usePlanItemUpdate } from "./plan-writes";

/**
 * The form keeps the whole assignee, whose name has to be shown, though only the id is sent. The
 * status can't be edited here; `submit` adds it.
 */
interface IdeaValues extends Omit<ContentPlanItemInput, "assigneeCustomerId" | "status"> {
  assignee: ContentPlanItem["assignee"];
  /** Of the idea as it was when the user began to type, also before a reload. */
  lockVersion?: number;
}

/**
 * The lock version goes in as a value of the form, so a draft that is brought back still carries
 * the version its text was based on.
 */
const valuesOf = (item: ContentPlanItem): IdeaValues => ({
  plannedOn: item.plannedOn,
  phase: item.phase,
  title: item.title,
  concept: item.concept,
  captionDirection: item.captionDirection,
  mediaKind: item.mediaKind,
  assignee: item.assignee,
  assetIds: item.assetIds,
  lockVersion: item.lockVersion,
});

interface IdeaFormProps {
  address: PlanAddress;
  plan: ContentPlanDetail;
  /** Without it a new idea is added. */
  idea?: ContentPlanItem;
  onClose: () => void;
}

export function IdeaForm({ address, plan, idea, onClose }: IdeaFormProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "composer" });
  // Only starts from the prop: after a conflict the other person's version takes its place. A
  // later change of `idea` doesn't reach an open form.
  const [item, setItem] = useState(idea);
  /** What somebody else's version has taken the place of. */
  const [typed, setTyped] = useState<Partial<IdeaValues>>();
  /** Somebody has deleted the idea meanwhile: what stands in the form can be added as a new one. */
  const [isGone, setGone] = useState(false);
  const create = usePlanItemCreate(address);
  const update = usePlanItemUpdate(address, t("ideaUpdated"));
  // Starts on the plan's first day. There is no lock version, since nobody else can have changed
  // an idea that doesn't exist yet.
  const blank: IdeaValues = {
    plannedOn: plan.startsOn,
    phase: "build_interest",
    title: "",
    concept: "",
    captionDirection: "",
    mediaKind: "photo",
    assignee: null,
    assetIds: [],
  };

  async function submit(own: IdeaValues, { changes, keepEditing, form }: Submission<IdeaValues>) {
    const { assignee, lockVersion, ...values } = own;
    // An idea keeps its status, also when it is added again after being deleted; a new one starts
    // as "idea".
    const input = { ...values, status: item?.status ?? "idea", assigneeCustomerId: assignee?.id ?? null };
    try {
      // The version from the form goes before the item's. If the user began at version 3 and the
      // item was loaded again at 5, then 3 is sent, so the changes in between show up as a
      // conflict instead of being overwritten unnoticed.
      await (item && !isGone
        ? update({ item: { ...item, lockVersion: lockVersion ?? item.lockVersion }, input })
        : create(input));
    } catch (failure) {
      if (!(failure instanceof IdeaTaken)) throw failure;
      // Nothing is left to edit. The failure is thrown on, so the form treats it as a failed
      // submit, and what was typed can be sent again as a new idea.
      if (!failure.latest) {
        setGone(true);
        throw failure;
      }
      // From here on the conflict is told by `TypedBefore`, so it isn't thrown, and the form has
      // to be asked to stay open.
      claimFailure(failure);
      keepEditing();
      // Clears the typed values so that those of the latest version can stand in the form. The
      // user's own are still in `changes`.
      form.reset();
      setItem(failure.latest);
      // Adds up over several conflicts: a title changed before the first and a concept before the
      // second are both offered. For the same field the later text wins.
      setTyped({ ...typed, ...changes });
    }
  }

  return (
    <FormDialog<IdeaValues>
      size="lg"
      title={t(item ? "ideaForm.editTitle" : "ideaForm.addTitle")}
      submitLabel={t(isGone ? "ideaForm.addAgain" : "ideaForm.save")}
      cancelLabel={t("ideaForm.cancel")}
      draftPlace={item && `idea/${item.id}`}
      initialValues={item ? valuesOf(item) : blank}
      onSubmit={submit}
      onClose={onClose}
    >
      {({ patch }) => (
        <>
          {typed && (
            <TypedBefore
              typed={typed}
              plan={plan}
              onUse={() => {
                // Lays only the user's changes over the latest version; the other fields keep what
                // the other person wrote. Nothing is sent before the next submit.
                patch(typed);
                setTyped(undefined);
              }}
            />
          )}
          <TextField name="title" label={t("ideaForm.title")} required maxLength={IDEA_LIMITS.title} isFirst />
          <FieldRow>
            <DateField name="plannedOn" label={t("ideaForm.plannedOn")} required />
            <SelectField
              name="phase"
              label={t("ideaForm.phase")}
              options={PLAN_PHASES.map((value) => ({ value, label: t(`phases.${value}`) }))}
            />
          </FieldRow>
          <TextAreaField name="concept" label={t("ideaForm.concept")} required maxLength={IDEA_LIMITS.concept} />
          <TextAreaField
            name="captionDirection"
            label={t("ideaForm.captionDirection")}
            rows={2}
            maxLength={IDEA_LIMITS.captionDirection}
          />
          <FieldRow>
            <SelectField
              name="mediaKind"
              label={t("ideaForm.mediaKind")}
              options={MEDIA_KINDS.map((value) => ({ value, label: kindName(`mediaKinds.${value}`) }))}
            />
            <AssigneeField brandId={address.brandId} label={t("ideaForm.assignee")} />
          </FieldRow>
          {plan.assets.length > 0 && (
            <MultiSelectField
              name="assetIds"
              label={t("ideaForm.assetIds")}
              options={plan.assets.map(({ id, title }) => ({ value: id, label: title }))}
            />
          )}
        </>
      )}
    </FormDialog>
  );
}

interface TypedBeforeProps {
  typed: Partial<IdeaValues>;
  plan: ContentPlanDetail;
  onUse: () => void;
}

/** Somebody else's version stands in the form now; this is what stood there, to take back. */
function TypedBefore({ typed, plan, onUse }: TypedBeforeProps) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const { t: kindName } = useTranslation("socialPublish", { keyPrefix: "composer" });
  const format = useFormat();
  // These five need a name or a format before they can be shown; the rest is text and goes in as
  // typed.
  const { plannedOn, phase, mediaKind, assignee, assetIds, ...texts } = typed;
  // Follows the order of the plan, not of the choice, and leaves out ids that the plan has no
  // asset for.
  const titles = plan.assets.filter(({ id }) => assetIds?.includes(id)).map(({ title }) => title);
  // Only changed fields get a row. Comparing with undefined lets null through, so an assignee who
  // was taken away shows as unassigned. An empty list of assets is a change too and keeps its row.
  const shown = {
    ...texts,
    ...(plannedOn !== undefined && { plannedOn: format.day(plannedOn) }),
    ...(phase && { phase: t(`phases.${phase}`) }),
    ...(mediaKind && { mediaKind: kindName(`mediaKinds.${mediaKind}`) }),
    ...(assignee !== undefined && { assignee: assignee?.displayName ?? t("unassigned") }),
    ...(assetIds && { assetIds: format.and(titles) }),
  };
  return (
    <Callout role="alert" iconName="warning">
      <p>{t("updateConflict")}</p>
      <p className="tw:font-medium">{t("ideaForm.typed")}</p>
      <DefinitionList>
        {Object.entries(shown).map(([name, text]) => (
          <DefinitionItem key={name} label={t(`ideaForm.${name}`)}>
            {text || "—"}
          </DefinitionItem>
        ))}
      </DefinitionList>
      <Button variant="tertiary" size="sm" onClick={onUse}>
        {t("ideaForm.takeBack")}
      </Button>
    </Callout>
  );
}
