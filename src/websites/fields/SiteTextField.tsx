import type { ComponentProps } from "react";
import { RichTextField } from "@/kernel/form/upload-fields";
import { addToMedia } from "./useMediaUpload";

type SiteTextFieldProps = ComponentProps<typeof RichTextField> & { brandId: string; siteId: string };

/** HTML, or "". Its pictures are in the site's media library too, from where they can be deleted for good. */
export const SiteTextField = ({ brandId, siteId, ...field }: SiteTextFieldProps) => (
  <RichTextField {...field} uploadImage={(file) => addToMedia(brandId, siteId, file)} />
);
