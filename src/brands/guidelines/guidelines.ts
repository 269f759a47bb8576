import type { BrandFont, BrandGuidelines } from "../brand-guidelines";

export type GuidelinesValues = Pick<BrandGuidelines, "identity" | "colors" | "typography" | "logos">;

/** The four groups alone, so that a change of the public page is no news to the form. */
export const valuesOf = ({ identity, colors, typography, logos }: BrandGuidelines): GuidelinesValues => ({
  identity,
  colors,
  typography,
  logos,
});

export const toGuidelinesBody = (values: GuidelinesValues, whiteLabelEmailMode: string | null) => ({
  ...values,
  typography: values.typography.map(({ licenceConfirmed, ...font }) => ({
    ...font,
    name: font.name.trim(),
    licence_confirmed: licenceConfirmed,
  })),
  white_label_email_mode: whiteLabelEmailMode,
});

/** A font's name alone copies nothing; its file is passed on with tickets and pages. */
export const needsLicence = ({ url, licenceConfirmed }: BrandFont): boolean => !!url && !licenceConfirmed;

export const guidelineKinds = (entries: readonly { kind: string }[]): string[] => entries.map(({ kind }) => kind);

export const firstFreeKind = (all: readonly string[], taken: readonly string[]): string | undefined =>
  all.find((kind) => !taken.includes(kind));

export const isKindTakenByOther = (kind: string, current: string, taken: readonly string[]): boolean =>
  kind !== current && taken.includes(kind);
