/*
 * Builds the tours of the website builder: editor, publish dialog, AI start, design, content, and
 * forms with domains. Most steps name one anchor and a side. The forms and domains steps go
 * through panelOr, which gives them a target that changes with what is on the page.
 */
import { above, at, below, leftOf, rightOf, walkthrough } from "../walkthrough";

export const websiteBuilderEditorWalkthrough = walkthrough("website-builder-editor-v8", {
  editorIntro: below("site-editor-intro"),
  shellRail: rightOf("site-shell-rail"),
  railIdeas: rightOf("site-rail-ideas"),
  railEvents: rightOf("site-rail-events"),
  railVisitors: rightOf("site-rail-visitors"),
  railLanguages: rightOf("site-rail-languages"),
  railHistory: rightOf("site-rail-history"),
  railSettings: rightOf("site-rail-settings"),
  editorPages: rightOf("site-editor-pages"),
  editorBlocks: leftOf("site-editor-blocks"),
  shellDevice: below("site-shell-device"),
  editorPublish: below("site-editor-publish"),
  publishButton: below("site-publish-button"),
});

export const websiteBuilderPublishDialogWalkthrough = walkthrough("website-builder-publish-dialog-v1", {
  checklist: below("site-publish-checklist"),
  confirm: above("site-publish-confirm"),
});

export const websiteBuilderAiStartWalkthrough = walkthrough("website-builder-ai-start-v1", {
  sources: below("site-ai-start-sources"),
  template: above("site-ai-start-template"),
  submit: above("site-ai-start-submit"),
});

export const websiteBuilderDesignWalkthrough = walkthrough("website-builder-design-v1", {
  intro: below("site-design-intro"),
  presets: below("site-design-presets"),
  colours: rightOf("site-design-colours"),
  fonts: rightOf("site-design-fonts"),
  corners: rightOf("site-design-corners"),
  preview: leftOf("site-design-preview"),
});

export const websiteBuilderContentWalkthrough = walkthrough("website-builder-content-v2", {
  tab: below("website-content-tab"),
  collections: rightOf("website-content-collections"),
  items: leftOf("website-content-items"),
});

/** Only one panel is open at a time: the other is shown by its button in the rail. */
const panelOr = (panel: string, button: string) => {
  // Only the selector is needed from at, as it is built into a longer one below.
  const { target } = at(panel);
  // A selector list with two exclusive halves. With the submissions panel open, the first half
  // matches it and :not(:has()) rules out the second. With it closed, only the site-rail-forms
  // button matches. Without that guard both would match while the panel is open, and the earlier
  // element in the document could win.
  return above(panel, { target: `${target}, body:not(:has(${target})) ${at(button).target}` });
};

export const websiteBuilderFormsDomainsWalkthrough = walkthrough("website-builder-forms-domains-v1", {
  submissionsPanel: panelOr("website-submissions-panel", "site-rail-forms"),
  domainsPanel: panelOr("website-domains-panel", "site-rail-domains"),
});
