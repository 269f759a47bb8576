import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { showToast } from "@/kit/popups/toast";
import { mediaPath } from "../sites/site-queries";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** A picture's file, or its address. */
export type PictureSource = File | string;

/** Puts a picture into the site's media library, and gives its address. */
export async function addToMedia(brandId: string, siteId: string, file: File): Promise<string> {
  const { url } = await WebsiteBuilderService.uploadMedia(brandId, siteId, file);
  void refresh({ path: mediaPath(brandId, siteId) });
  return url;
}

/** Puts pictures into the site's media library. */
export function useMediaUpload(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.media" });
  const [isUploading, setIsUploading] = useState(false);

  /** Nothing where the upload has failed, which the user is told. */
  async function addressOf(source: PictureSource): Promise<string | undefined> {
    if (typeof source === "string") return source;
    setIsUploading(true);
    try {
      return await addToMedia(brandId, siteId, source);
    } catch (failure) {
      showToast(failureMessage(failure, t("uploadFailed")), "error");
      return undefined;
    } finally {
      setIsUploading(false);
    }
  }
  return { addressOf, isUploading };
}
