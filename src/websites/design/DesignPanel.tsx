/*
 * Lets a user try out colours, fonts and corners on the canvas and save them for the whole site.
 * The form holds the look being edited, and themes, a look made from the logo and the fields all
 * end up in its values. A small component inside the form passes those values on to the editor
 * view, from which the canvas takes its preview. Saving sends the difference from the saved look,
 * and discarding resets the form, which clears the preview. The theme list stands outside the form
 * and reaches it through a handle.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useImperativeHandle, useRef, type Ref } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useBrand } from "@/kernel/brands/brand-service";
import { queryClient } from "@/kernel/cache/query-client";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { isSame } from "@/kernel/form/form-values";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { ColorField, SelectField } from "@/kit/form/fields";
import { useForm, type FormHandle } from "@/kit/form/useForm";
import { RangeSlider } from "@/kit/inputs/RangeSlider";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { LoadState } from "@/kit/status/LoadState";
import { websiteBuilderDesignWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { WalkthroughReplayButton } from "@/kit/walkthrough/WalkthroughReplayButton";
import { useEditorView } from "../editor/editor-view";
import { BUTTON_STYLES, isColour, MOST_RADIUS, normalizeThemeTokens } from "../page/theme-tokens";
import { PALETTE_KEYS, SITE_FONTS, type SiteThemeTokens } from "../page/theme-tokens";
import type { PanelProps } from "../editor/panels";
import { designQuery } from "../sites/site-queries";
import { SubmitRow } from "../saving/SubmitRow";
import { TellUnsaved } from "@/kernel/form/TellUnsaved";
import { Part } from "@/kit/layout/Part";
import { useSiteActions } from "../sites/useSiteActions";
import { diffThemeTokens } from "./theme-changes";
import { ThemeFromLogo } from "./ThemeFromLogo";
import { ThemeList } from "./ThemeList";
import { useSiteDesign } from "./useSiteDesign";

/** The look of all pages. What is changed shows on the canvas at once, and is saved when the user says so. */
export function DesignPanel({ brandId, site, onUnsaved }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.design" });
  const { t: card } = useTranslation("websiteBuilder", { keyPrefix: "card" });
  const { t: common } = useTranslation();
  // While nothing is being tried out, previewTokens is undefined. The theme list then gets the
  // saved look, and the brand look can be applied.
  const { previewTokens, canManagePresets } = useEditorView();
  const design = useQuery(designQuery(brandId, site.id));
  // Who runs only the event can't read its brand.
  const { data: brand } = useBrand(site.eventId ? undefined : brandId);
  const { updateDesign } = useSiteDesign(brandId, site.id);
  const { applyBrandKit } = useSiteActions(brandId);
  // Filled by Preview from inside the form, because the themes and the logo part are rendered
  // outside it and can't use its context. It is null until the design has loaded.
  const look = useRef<FormHandle<SiteThemeTokens>>(null);
  // Waits for the data because the parts that the walkthrough points at are rendered only once the
  // design is there.
  useWalkthrough(websiteBuilderDesignWalkthrough, { enabled: !!design.data, skipIfActive: true });

  // Lays a look over the form's values without saving it; the canvas follows through the effect in
  // Preview. It answers false if there is no form yet or a save is running, so that values don't
  // change under a submit. ThemeFromLogo uses the answer to decide whether it may say that its
  // look is shown.
  function preview(tokens: SiteThemeTokens): boolean {
    if (!look.current || look.current.isSubmitting) return false;
    look.current.patch(tokens);
    return true;
  }

  return (
    <LoadState of={design}>
      {({ tokens, themes }) => (
        <div data-walkthrough="site-design-intro" className="tw:flex tw:flex-col tw:gap-6">
          <Part
            title={t("themes")}
            actions={<WalkthroughReplayButton config={websiteBuilderDesignWalkthrough} className="tw:-my-1.5" />}
            data-walkthrough="site-design-presets"
          >
            <ThemeList
              brandId={brandId}
              siteId={site.id}
              themes={themes}
              tokens={previewTokens ?? tokens}
              onChoose={preview}
              canManage={canManagePresets}
            />
            <Button
              variant="tertiary"
              size="sm"
              fitContent
              disabled={!!previewTokens}
              isLoading={applyBrandKit.isPending}
              onClick={() => applyBrandKit.start(site)}
            >
              {card("applyBrandKit")}
            </Button>
            {applyBrandKit.dialog}
            <DisclosurePanel title={t("fromLogo")}>
              <ThemeFromLogo
                brandId={brandId}
                siteId={site.id}
                logo={asset(brand?.imageURL)}
                onPreview={preview}
                disabled={updateDesign.isPending}
              />
            </DisclosurePanel>
          </Part>
          <Form
            draftPlace={`site-design/${site.id}`}
            // What saves the look stays in view beside the themes too.
            className="tw:contents"
            initialValues={tokens}
            now={async () => (await queryClient.fetchQuery({ ...designQuery(brandId, site.id), staleTime: 0 })).tokens}
            validate={({ palette }) => {
              // Each bad colour gets its message under its own key, so the error lands at the
              // right field: #12 as the primary colour gives an error at palette.primary. With no
              // bad colour the palette is an empty object, and the save goes ahead.
              const bad = PALETTE_KEYS.filter((key) => !isColour(palette[key]));
              return { palette: Object.fromEntries(bad.map((key) => [key, common("form.color")])) };
            }}
            onSubmit={(edited, { saved }) => updateDesign({ id: site.id, changes: diffThemeTokens(edited, saved) })}
          >
            {({ isDirty, isSubmitting, reset }) => (
              <>
                <TellUnsaved onUnsaved={onUnsaved} />
                <Preview handle={look} />
                <LookFields />
                <SubmitRow>
                  <SubmitButton disabled={!isDirty}>{common("saveChanges")}</SubmitButton>
                  {isDirty && (
                    <Button variant="tertiary" disabled={isSubmitting} onClick={reset}>
                      {common("discardChanges")}
                    </Button>
                  )}
                </SubmitRow>
              </>
            )}
          </Form>
        </div>
      )}
    </LoadState>
  );
}

/** Shows the form's look on the canvas. A colour that is only half typed waits. */
function Preview({ handle }: { handle: Ref<FormHandle<SiteThemeTokens>> }) {
  // The form is read from context, which is why this is a component inside the form and not code
  // in DesignPanel.
  const form = useForm<SiteThemeTokens>();
  const { values, isDirty } = form;
  const { setPreviewTokens } = useEditorView();
  // Without a list of dependencies the handle is renewed after each render. With an empty list,
  // DesignPanel would go on reading the isSubmitting of the first render.
  useImperativeHandle(handle, () => form);
  // An unchanged form clears the preview, so the canvas goes back to the saved look after a
  // discard. A changed look is shown only if normalizing leaves it as it is. With #12 typed as a
  // colour the two differ, neither branch runs, and the canvas keeps the last complete look.
  useEffect(() => {
    if (!isDirty) setPreviewTokens(undefined);
    else if (isSame(normalizeThemeTokens(values), values)) setPreviewTokens(values);
  }, [values, isDirty, setPreviewTokens]);
  // Takes the preview away when the panel closes, or an unsaved look would stay on the canvas. It
  // is an effect of its own because a cleanup in the one above would also run at each change of
  // the values.
  useEffect(() => () => setPreviewTokens(undefined), [setPreviewTokens]);
  return null;
}

/**
 * The field names are paths into the tokens, such as palette.primary or radii.card, so they have
 * to follow the shape of SiteThemeTokens. The colour fields get a check that finds nothing, which
 * leaves judging the palette to the form's validate.
 */
function LookFields() {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.design" });
  // The keys of SITE_FONTS serve both as the stored value and as the label. Renaming a key would
  // leave saved looks with a font that isn't among the options.
  const fonts = Object.keys(SITE_FONTS).map((font) => ({ value: font, label: font }));
  return (
    <>
      <Part title={t("colours")} data-walkthrough="site-design-colours">
        {PALETTE_KEYS.map((key) => (
          <ColorField key={key} name={`palette.${key}`} label={t(`palette.${key}`)} check={() => undefined} />
        ))}
      </Part>
      <Part title={t("fonts")} data-walkthrough="site-design-fonts">
        {(["heading", "body"] as const).map((key) => (
          <SelectField key={key} name={`typography.${key}`} label={t(`typography.${key}`)} options={fonts} />
        ))}
      </Part>
      <Part title={t("corners")} data-walkthrough="site-design-corners">
        {(["button", "card"] as const).map((key) => (
          <Field<number> key={key} name={`radii.${key}`} label={t(`radii.${key}`)}>
            {({ value, set }) => (
              <div className="tw:flex tw:items-center tw:gap-2">
                <RangeSlider
                  className="tw:grow"
                  value={value}
                  max={MOST_RADIUS}
                  ariaLabel={t(`radii.${key}`)}
                  ariaValueText={t("pixels", { count: value })}
                  onChange={set}
                />
                <span aria-hidden className="tw:w-10 tw:text-right tw:text-sm tw:text-ink-soft tw:tabular-nums">
                  {t("pixels", { count: value })}
                </span>
              </div>
            )}
          </Field>
        ))}
        <Field<SiteThemeTokens["buttons"]["style"]> name="buttons.style" label={t("buttons")}>
          {({ value, set }) => (
            <SegmentedSwitch
              isFullWidth
              ariaLabel={t("buttons")}
              value={value}
              onChange={set}
              options={BUTTON_STYLES.map((style) => ({ value: style, label: t(`buttonStyles.${style}`) }))}
            />
          )}
        </Field>
      </Part>
    </>
  );
}
