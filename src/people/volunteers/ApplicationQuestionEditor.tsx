import { Field } from "@/kit/form/Field";
import { CheckboxField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { QUESTION_KINDS } from "../volunteering-api";

export interface QuestionDraft {
  /** None for a new question. */
  key?: string;
  label: string;
  kind: string;
  /** One answer a line. */
  optionsText: string;
  /** Undefined until somebody has said so: then its words decide. */
  private?: boolean;
  required: boolean;
}

/** What asks about health, origin, offences or papers, in the languages of the interface. Whole words are in <>. */
// prettier-ignore
const SENSITIVE_WORDS = [
  "health|medic|allerg|disab|impair|pregnan|religio|ethnic|gender|sexual|convict|criminal|background check|passport|date of birth|<age>",
  "gesundheit|krank|medi[kz]|behinder|schwanger|konfession|ethni|herkunft|geschlecht|sexuell|vorstraf|führungszeugnis|reisepass|personalausweis|geburt|wie alt|<alter>",
  "santé|maladie|médic|handicap|enceinte|grossesse|<sexe>|casier judiciaire|condamn|passeport|<naissance>|<âge>",
  "salud|enfermedad|alergi|discapacidad|embaraz|étnic|género|<sexo>|antecedentes|pasaporte|nacimiento|<edad>",
  "helbred|sundhed|sygdom|gravid|etnisk|<køn>|seksuel|straffeattest|fødsel|alder",
  "helse|sykdom|medisin|funksjonsneds|kjønn|politiattest",
  "hälsa|sjukdom|funktionsneds|<kön>|belastningsregister|födelse|ålder",
  "tervey|sairau|lääk|vamma|raskaana|uskonto|sukupuoli|rikos|passinumero|syntymä|<ikä>|<ikäsi>",
  "kesehatan|penyakit|disabilitas|<hamil>|<agama>|kelamin|kriminal|paspor|<lahir>|<usia>|<umur>",
  "здоров|болезн|медиц|аллерг|инвалид|беремен|религи|национальн|<пол>|судим|паспорт|рождени|возраст",
  "健康|病|医療|薬|アレルギー|障害|障がい|妊娠|宗教|民族|国籍|性別|犯罪|前科|パスポート|生年月日|年齢|何歳",
];
const SENSITIVE = new RegExp(
  SENSITIVE_WORDS.join("|").replaceAll("<", "(?<!\\p{L})").replaceAll(">", "(?!\\p{L})"),
  "iu",
);

/** Whether only owners and admins may read the answers. */
export const isPrivate = ({ label, private: said }: Pick<QuestionDraft, "label" | "private">): boolean =>
  said ?? SENSITIVE.test(label);

/** One question of the form to apply. `at` is its place in the form's values. */
export function ApplicationQuestionEditor({ at, question }: { at: string; question: QuestionDraft }) {
  const { t } = useVolunteeringLabels();
  const kinds = QUESTION_KINDS.map((value) => ({ value, label: t(`settings.questionKinds.${value}`) }));
  return (
    <div className="tw:flex tw:flex-col tw:gap-3 tw:rounded-control tw:border tw:border-line tw:p-3">
      <div className="tw:grid tw:gap-3 tw:sm:grid-cols-[2fr_1fr]">
        <TextField
          name={`${at}.label`}
          label={t("settings.questionLabel")}
          placeholder={t("settings.questionLabel")}
          required
        />
        <SelectField name={`${at}.kind`} label={t("settings.questionKind")} options={kinds} />
      </div>
      {question.kind !== "text" && (
        <TextAreaField name={`${at}.optionsText`} label={t("settings.questionOptions")} rows={3} required />
      )}
      <Field<boolean> name={`${at}.private`}>
        {({ id, value, set }) => (
          <TwCheckbox
            id={id}
            label={t("settings.questionPrivate")}
            checked={isPrivate({ label: question.label, private: value ?? undefined })}
            onChange={({ target }) => set(target.checked)}
          />
        )}
      </Field>
      <CheckboxField name={`${at}.required`} label={t("settings.questionRequired")} />
    </div>
  );
}
