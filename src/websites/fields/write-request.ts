/*
 * Describes the texts that can be asked for and sends each request to its service call. Callers
 * build a plain request object, and runWriteRequest picks the call by its action and returns just
 * the text, whatever form the answer has. Failures are not caught here and reach the caller.
 */
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** A text that Orin is asked to write. */
export type WriteRequest =
  | { action: "section"; brief: string }
  | { action: "seo"; about: string; part: "title" | "description" }
  | { action: "bio"; subject: string; kind: string }
  | { action: "alt"; imageUrl: string; description: string }
  | { action: "rewrite"; text: string; style?: string; instruction?: string };

/**
 * In characters, for the other texts together; the sentences around them are not counted.
 */
const LONGEST_CONTEXT = 2000;

/** Asks for one field of a section, by what the others say. It is meant for Orin, and so stays English. */
export function buildSectionWriteBrief(
  blockType: string,
  fieldLabel: string,
  pageTitle: string | undefined,
  otherText: readonly string[],
): WriteRequest {
  // Blank texts go first, so they take up no lines. The cut falls at the end: of three texts with
  // 900 characters each, the first two and their line breaks take 1802, which leaves 198 of the
  // third.
  const texts = otherText.map((text) => text.trim()).filter(Boolean);
  const context = texts.join("\n").slice(0, LONGEST_CONTEXT);
  const lines = [
    `Write the "${fieldLabel}" text for a "${blockType.replaceAll("_", " ")}" section of an events website.`,
    pageTitle && `The section is on the page "${pageTitle}".`,
    context && `Other text in this section:\n${context}`,
  ];
  // Drops the sentences for a missing page title or for empty context.
  return { action: "section", brief: lines.filter(Boolean).join("\n") };
}

export async function runWriteRequest(brandId: string, siteId: string, request: WriteRequest): Promise<string> {
  switch (request.action) {
    case "rewrite": {
      const { text, style, instruction } = request;
      return (await WebsiteBuilderService.rewriteText(brandId, { text, style, instruction, siteId })).text;
    }
    case "section":
      return (await WebsiteBuilderService.writeSectionCopy(brandId, request.brief, siteId)).text;
    // The service writes title and description together; only the part asked for is returned, so
    // wanting both takes two requests.
    case "seo": {
      const { metaTitle, metaDescription } = await WebsiteBuilderService.writeSeo(brandId, request.about, siteId);
      return request.part === "title" ? metaTitle : metaDescription;
    }
    case "bio":
      return (await WebsiteBuilderService.writeBio(brandId, { subject: request.subject, kind: request.kind, siteId }))
        .text;
    case "alt": {
      const { imageUrl, description } = request;
      return (await WebsiteBuilderService.writeAltText(brandId, { imageUrl, description, siteId })).text;
    }
  }
}
