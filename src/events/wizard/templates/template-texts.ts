import type { Translate } from "./apply-template";
import type { EventTemplate, TemplateOption, TemplateQuestion } from "./template";

export const templateTitle = (template: EventTemplate, t: Translate): string => template.title ?? t(template.titleKey);

export const templateTagline = (template: EventTemplate, t: Translate): string =>
  template.tagline ?? t(template.taglineKey);

export const questionLabel = (questionId: string, t: Translate): string =>
  t(`wizard.templates.questions.${questionId}`);

export const optionLabel = (question: Pick<TemplateQuestion, "id">, option: Pick<TemplateOption, "id">, t: Translate) =>
  t(`wizard.templates.options.${question.id}.${option.id}`);

/** The texts of a template's choices by option id, so that a message can name a choice as it is shown. */
export const optionLabels = ({ questions }: EventTemplate, t: Translate): Record<string, string> =>
  Object.fromEntries(
    questions
      .filter(({ kind }) => kind === "single")
      .flatMap((question) => question.options.map((option) => [option.id, optionLabel(question, option, t)])),
  );
