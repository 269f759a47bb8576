import { anyRecord } from "@/kernel/api/fallback-fields";
import { apiClient } from "../api/api-client";
import { readAnswer, record } from "../api/record";
import { changesOf } from "../form/form-values";

/** The server takes a widget's look as a whole: the one that it has now, with what the user has changed on top. */
export async function withThemeChanges<Theme extends object>(widgetPath: string, saved: Theme, own: Theme) {
  const { themeConfig } = readAnswer(record({ themeConfig: anyRecord }), await apiClient.get(widgetPath));
  return { ...themeConfig, ...changesOf(saved, own) } as Theme;
}
