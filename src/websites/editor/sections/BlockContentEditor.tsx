/*
 * Draws the inspector's form for one section and saves it. The section's type decides which parts
 * appear, and all of them read and write one set of values, which `readBlockValues` makes from the
 * block and `toBlockChange` turns back into a change on submit. The form's check covers a visitor
 * form's own questions. `Fields` and `CollectionChoice` take the current values from the
 * surrounding form, so they work only inside it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { htmlToText } from "@/kernel/format/text";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { useCountedForm } from "@/kernel/form/open-forms";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { CollectionDrawer } from "../../content/CollectionDrawer";
import { DefinedField } from "../../fields/DefinedField";
import { PhotosField } from "../../fields/PhotosField";
import { buildSectionWriteBrief, type WriteRequest } from "../../fields/write-request";
import type { BlockFieldDef } from "../../page/block-fields";
import { toPicture } from "../../page/links";
import { collectionsFor, sectionTypeOf, type SectionType } from "../../page/section-types";
import type { PanelProps } from "../panels";
import { NobodyTold } from "../../replies/NobodyTold";
import { collectionsQuery } from "../../sites/site-queries";
import type { SiteBlock, SitePage } from "../../sites/site-records";
import { SubmitRow } from "../../saving/SubmitRow";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { useBlockMutations } from "../useBlockMutations";
import { readBlockValues, toBlockChange, type BlockValues } from "./block-values";
import { ConciergeStatus } from "./ConciergeStatus";
import { ExternalEventsListPicker } from "./ExternalEventsListPicker";
import { validateFormQuestions } from "./form-question-checks";
import { FormQuestions } from "./FormQuestions";
import { SectionRows } from "./SectionRows";

interface BlockContentEditorProps extends Pick<PanelProps, "brandId" | "site" | "goTo" | "onUnsaved"> {
  page: SitePage;
  block: SiteBlock;
}

/** Everything that can be said in a section. */
export function BlockContentEditor({ brandId, site, page, block, goTo, onUnsaved }: BlockContentEditorProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor" });
  const { t: common } = useTranslation();
  const { updateBlock } = useBlockMutations(brandId, site.id, page.id);
  const { blockType } = block;
  useCountedForm();
  const type = sectionTypeOf(blockType);
  // A type that isn't known has no fields to draw, so no form is made. The return has to stay
  // below the hooks, which must run in the same order at each render.
  if (!type) return <p>{t("canvas.unknownSection")}</p>;

  // Returns messages by the path of the field that they belong to, so that each shows where the
  // mistake is.
  function checkQuestions({ mode, questions }: BlockValues) {
    const { problems, tooMany, needsEmail } = validateFormQuestions(blockType, questions);
    // Questions matter only in a form that uses its own. The `?.` is needed because TypeScript
    // doesn't carry the check above into a function declaration.
    if (!type?.isForm || mode !== "custom") return undefined;
    const places = { label: "label", labelLength: "label", placeholderLength: "placeholder" } as const;
    // A problem named in `places` goes to that field, any other to the choices. So `labelLength`
    // at place 2 becomes `questions.2.label`, with the text at `questions.problems.labelLength`.
    const messages = Object.entries(problems).map(([place, problem]) => {
      const field = problem in places ? places[problem as keyof typeof places] : "choices";
      return [`questions.${place}.${field}`, t(`questions.problems.${problem}`)];
    });
    // One message at most for the list as a whole: too many questions comes before a missing email
    // question.
    const whole = tooMany ? t("questions.tooMany") : needsEmail ? t("questions.needsEmail") : undefined;
    // Spreading `undefined` adds nothing, so the key `questions` exists only when there is a
    // message for it.
    return { ...Object.fromEntries(messages), ...(whole && { questions: whole }) };
  }

  // The draft's name has the block's id in it, which keeps the drafts of two sections apart. The
  // names given to the parts, such as `images` and `rows`, are paths into `BlockValues`.
  return (
    <Form<BlockValues>
      draftName={`section:${block.id}`}
      initialValues={readBlockValues(block)}
      validate={checkQuestions}
      failureText={t("errors.blockSaveFailed")}
      onSubmit={async (values) => {
        // Awaited, so that a failed save throws into the form and the success notice is skipped.
        await updateBlock(toBlockChange(blockType, values));
        notifySuccess(t("toasts.blockSaved"));
      }}
    >
      {({ isDirty }) => (
        <>
          <TellUnsaved onUnsaved={onUnsaved} />
          {type.collection && <CollectionChoice brandId={brandId} site={site} blockType={blockType} goTo={goTo} />}
          <Fields type={type} brandId={brandId} site={site} page={page} blockType={blockType} />
          {type.hasGallery && (
            <PhotosField name="images" label={t("media.photos")} brandId={brandId} siteId={site.id} />
          )}
          {type.rows && <SectionRows name="rows" schema={type.rows} brandId={brandId} site={site} />}
          {type.isForm && blockType !== "newsletter_signup" && (
            <>
              <NobodyTold site={site} goTo={goTo} />
              <FormQuestions blockType={blockType} />
            </>
          )}
          {type.isEventList && (
            <ExternalEventsListPicker brandId={brandId} site={site} pageId={page.id} block={block} />
          )}
          {blockType === "concierge" && <ConciergeStatus brandId={brandId} site={site} />}
          <SubmitRow>
            <SubmitButton disabled={!isDirty}>{common("saveChanges")}</SubmitButton>
          </SubmitRow>
        </>
      )}
    </Form>
  );
}

interface FieldsProps extends Pick<BlockContentEditorProps, "brandId" | "site" | "page"> {
  type: SectionType;
  blockType: string;
}

/**
 * The kinds of field that hold prose. Only these are passed on as context when a text is to be
 * written.
 */
const WRITABLE: readonly BlockFieldDef["type"][] = ["text", "textarea", "richtext"];

function Fields({ type, blockType, brandId, site, page }: FieldsProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.blockEditor.fields" });
  const { fields: values } = useForm<BlockValues>().values;
  // Rich text is reduced to its words, and a value that isn't set becomes an empty string instead
  // of "undefined".
  const textOf = ({ key, type: kind }: BlockFieldDef) =>
    kind === "richtext" ? htmlToText(String(values[key] ?? "")) : String(values[key] ?? "");

  // Gives back a function, so that the request is put together only when it is called, from the
  // values of the latest render.
  function writeRequestOf(field: BlockFieldDef): (() => WriteRequest) | undefined {
    if (blockType === "image" && field.key === "alt") {
      const imageUrl = toPicture(values.url);
      // An alternative text describes the picture, so without a usable one there is no request.
      // The caption goes along as a description.
      return imageUrl ? () => ({ action: "alt", imageUrl, description: String(values.caption ?? "") }) : undefined;
    }
    // Leaves out the field itself, so the brief has only the texts around it: with a heading, a
    // subheading and a picture, the heading's brief gets the subheading alone.
    const others = type.fields.filter((each) => each !== field && WRITABLE.includes(each.type));
    return () => buildSectionWriteBrief(blockType, t(field.labelKey), page.title, others.map(textOf));
  }
  return type.fields.map((field) => (
    <DefinedField
      key={field.key}
      field={field}
      name={`fields.${field.key}`}
      brandId={brandId}
      site={site}
      writeRequest={writeRequestOf(field)}
    />
  ));
}

interface CollectionChoiceProps extends Pick<PanelProps, "brandId" | "site" | "goTo"> {
  blockType: string;
}

/** Which of the site's content the section shows. */
function CollectionChoice({ brandId, site, blockType, goTo }: CollectionChoiceProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.canvas" });
  const { collectionId } = useForm<BlockValues>().values;
  const collections = useQuery(collectionsQuery(brandId, site.id));
  const [isOpen, setIsOpen] = useState(false);
  // Until the collections have loaded there are no options, and so no chosen collection either.
  const options = collectionsFor(blockType, collections.data ?? []);
  // Undefined when nothing is chosen, or when the chosen id isn't among those that suit this type
  // of section. The button then leads to the content panel instead of opening the drawer.
  const collection = options.find(({ id }) => id === collectionId);
  return (
    <div className="tw:flex tw:flex-col tw:items-stretch tw:gap-2">
      <SelectField
        name="collectionId"
        label={t("collection")}
        isClearable
        isLoading={collections.isLoading}
        placeholder={t("collectionPlaceholder")}
        options={options.map(({ id, name }) => ({ value: id, label: name }))}
      />
      <Button variant="tertiary" size="sm" fitContent onClick={() => (collection ? setIsOpen(true) : goTo("content"))}>
        {t(collection ? "editEntries" : "manageInContent")}
      </Button>
      <CollectionDrawer
        brandId={brandId}
        site={site}
        collection={isOpen ? collection : undefined}
        onClose={() => setIsOpen(false)}
        onManage={() => {
          // `goTo` may first ask about unsaved changes. The drawer is closed whatever the answer.
          setIsOpen(false);
          goTo("content", { collectionId });
        }}
      />
    </div>
  );
}
