/*
 * Asks the server for a look that fits a logo, a description or both, and offers it to the design
 * form as a preview. The form here holds just the wish; the resulting tokens go out through
 * onPreview, and saving them is left to the panel. The colours of the proposal are shown beneath
 * the button for as long as the canvas shows exactly that look.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { isSame } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { useEditorView } from "../editor/editor-view";
import { PictureField } from "../fields/PictureField";
import type { SiteThemeTokens } from "../page/theme-tokens";
import { WebsiteBuilderService } from "../sites/website-builder-service";
import { Swatches } from "./Swatches";
import { isPublicPicture } from "./theme-changes";

const LONGEST_DESCRIPTION = 500;

interface ThemeFromLogoProps {
  brandId: string;
  siteId: string;
  /** The address of the site's logo. */
  logo: string;
  /** Shows the look on the canvas, and tells whether it did. */
  onPreview: (tokens: SiteThemeTokens) => boolean;
  /**
   * Set by the design panel while a look is being saved, when a new one couldn't be taken over.
   */
  disabled?: boolean;
}

/**
 * Holds the values as typed. They are trimmed when the request is put together.
 */
interface Wish {
  logo: string;
  description: string;
}

/** Has Orin make a look from the logo, from a description, or from both. */
export function ThemeFromLogo({ brandId, siteId, logo: siteLogo, onPreview, disabled }: ThemeFromLogoProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "orin.theme" });
  const { previewTokens } = useEditorView();
  // Compared with the current preview on rendering, so the note disappears by itself once the user
  // edits a colour, picks a theme or discards.
  const [proposal, setProposal] = useState<SiteThemeTokens>();
  const generate = useWrite({
    write: ({ logo, description }: Wish, attempt) => {
      const wish = {
        ...(isPublicPicture(logo) && { logo_url: logo.trim() }),
        ...(description.trim() && { description: description.trim() }),
      };
      return WebsiteBuilderService.generateTheme(brandId, siteId, wish, attempt);
    },
    failure: t("failed"),
  });

  return (
    <Form<Wish>
      draftName={false}
      initialValues={{ logo: siteLogo, description: "" }}
      onSubmit={async (wish, { keepEditing }) => {
        // The old proposal goes first, so that its note doesn't stand beside the error if the
        // request fails.
        setProposal(undefined);
        const tokens = await generate(wish);
        // The proposal is kept only if the form took it over. While the look is being saved,
        // onPreview answers false and no note appears.
        if (onPreview(tokens)) setProposal(tokens);
        keepEditing();
      }}
    >
      {({ values: { logo, description } }) => (
        <div data-walkthrough="site-design-theme-from-logo" className="tw:flex tw:flex-col tw:gap-4">
          <p className="tw:text-sm tw:text-ink-soft">{t("hint")}</p>
          <PictureField
            name="logo"
            label={t("logo")}
            hint={logo ? undefined : t("noLogo")}
            brandId={brandId}
            siteId={siteId}
          />
          {logo.trim() && !isPublicPicture(logo) && <Callout iconName="warning">{t("logoNotPublic")}</Callout>}
          <TextAreaField
            name="description"
            label={t("description")}
            placeholder={t("descriptionPlaceholder")}
            maxLength={LONGEST_DESCRIPTION}
          />
          <SubmitButton variant="tertiary" disabled={disabled || !(isPublicPicture(logo) || description.trim())}>
            {t("generate")}
          </SubmitButton>
          {proposal && isSame(proposal, previewTokens) && (
            <output className="tw:flex tw:items-center tw:gap-3 tw:text-sm">
              <Swatches of={proposal} />
              {t("previewing")}
            </output>
          )}
        </div>
      )}
    </Form>
  );
}
