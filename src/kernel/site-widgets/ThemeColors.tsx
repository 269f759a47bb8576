import { ColorField } from "@/kit/form/fields";

/** The colours of a widget's `themeConfig`, each key with its label. */
export const ThemeColors = ({ labels }: { labels: Record<string, string> }) => (
  // The preview takes room from the page, so the columns follow the card and not the window.
  <div className="tw:grid tw:grid-cols-[repeat(auto-fill,minmax(min(12rem,100%),1fr))] tw:gap-4">
    {Object.entries(labels).map(([key, label]) => (
      <ColorField key={key} name={`themeConfig.${key}`} label={label} />
    ))}
  </div>
);
