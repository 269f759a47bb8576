// The pictures of an event's page. Its alternative views have a background and a title image too.
import { useState, type ComponentProps } from "react";
import { useTranslation } from "react-i18next";
import { ImageField, ToggleField } from "./fields";
import { useEventFields } from "./useEventFields";

/**
 * `name` is left out because PosterFields builds it from the language: "de" gives `imageURLs.de`.
 */
type PosterFieldsProps = Omit<ComponentProps<typeof ImageField>, "name"> & { language: string };

/** Each language keeps its own field, so that a poster on its way arrives whichever is shown by then. */
export function PosterFields({ language, ...field }: PosterFieldsProps) {
  // Holds the languages shown so far. After a switch from "en" to "de" both fields stay mounted
  // and "en" is merely hidden, so an upload begun there can still store its result.
  const [visited, setVisited] = useState([language]);
  // Sets state while rendering, which makes React render again before it goes on to the children.
  // The `includes` check ends that after one round.
  if (!visited.includes(language)) setVisited([...visited, language]);
  return visited.map((code) => (
    <div key={code} hidden={code !== language}>
      <ImageField {...field} name={`imageURLs.${code}`} />
    </div>
  ));
}

/**
 * The caller says under which of the two names its form holds the picture. Switching to the
 * automatic background only removes the field; the stored picture is not cleared here.
 */
export function BackgroundFields({ name }: { name: "backgroundURL" | "backgroundImage" }) {
  const { t } = useTranslation("events", { keyPrefix: "onlineEventForm" });
  const { autoBackground } = useEventFields<{ autoBackground: boolean }>().values;
  return (
    <>
      <ToggleField name="autoBackground" label={t("useAutoBackground")} />
      {!autoBackground && (
        <ImageField name={name} label={t("addBackgroundImageOptional")} subLabel={t("backgroundPixelHint")} />
      )}
    </>
  );
}

/**
 * The background is used for the preview alone. The preview needs both the toggle and an uploaded
 * image, so switching the toggle off hides it while the form keeps the image.
 */
export function TitleImageFields({ backgroundImageUrl }: { backgroundImageUrl: string | undefined }) {
  const { t } = useTranslation("events", { keyPrefix: "alternativeView" });
  const { values } = useEventFields<{ useImageInsteadOfTitle: boolean; titleReplacementImage: string }>();
  return (
    <>
      <ToggleField name="useImageInsteadOfTitle" label={t("useTransparentLogo")} />
      {values.useImageInsteadOfTitle && (
        <ImageField
          name="titleReplacementImage"
          accept="image/png,image/svg+xml"
          label={t("addTitleImage")}
          subLabel={t("titleImagePixelHint")}
        />
      )}
      {values.useImageInsteadOfTitle && values.titleReplacementImage && (
        <figure className="tw:flex tw:flex-col tw:gap-1.5">
          <figcaption className="tw:text-sm tw:font-medium">{t("previewOnBackground")}</figcaption>
          <TitleImagePreview backgroundImageUrl={backgroundImageUrl} titleImageUrl={values.titleReplacementImage} />
        </figure>
      )}
    </>
  );
}

/**
 * The title image is positioned and comes second, so it is painted over the background. Without a
 * background it stands on the plain dark box.
 */
const TitleImagePreview = (props: { backgroundImageUrl?: string; titleImageUrl: string }) => (
  <div className="tw:relative tw:grid tw:h-44 tw:place-items-center tw:overflow-hidden tw:rounded-card tw:bg-ink">
    {props.backgroundImageUrl && (
      <img src={props.backgroundImageUrl} alt="" className="tw:absolute tw:inset-0 tw:size-full tw:object-cover" />
    )}
    <img src={props.titleImageUrl} alt="" className="tw:relative tw:max-h-32 tw:max-w-3/4 tw:object-contain" />
  </div>
);
