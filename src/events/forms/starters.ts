/*
 * Turns a form starter into the user's language and opens the one that a link asks for. The hook
 * reads the key from the address, loads the event's starters only when there is one, and hands the
 * matching starter, localized, to its caller. A ref remembers the keys already handled for as long
 * as the component stays mounted.
 */
import { useQuery } from "@tanstack/react-query";
import type { i18n } from "i18next";
import { useEffect, useEffectEvent, useRef } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { startersQuery, type FormStarter } from "./customer-form";
import type { FormQuestion } from "./questions";

/** The starter in the user's language, as far as the catalogue knows it. */
export function localizeFormStarter(starter: FormStarter, texts: Pick<i18n, "t" | "exists">): FormStarter {
  // Catalogue paths begin with the key, so a starter without one is returned unchanged.
  if (!starter.key) return starter;
  const or = (own: string, key: string) =>
    texts.exists(`eventForms:starters.${key}`) ? texts.t(`eventForms:starters.${key}`) : own;

  function localized(question: FormQuestion): FormQuestion {
    const { name, label, description, options, fields, settings } = question;
    // This question shares one label between starters, at `starters.email`, and keeps its other
    // texts.
    if (name === "email") return { ...question, label: or(label, "email") };
    // With key "gala" and name "meal" the label is looked up at `gala.fields.meal.label`, and an
    // option with value "vegan" at `gala.fields.meal.options.vegan`. Only the texts change; names
    // and option values stay.
    const at = `${starter.key}.fields.${name}`;
    const { repeat } = settings;
    return {
      ...question,
      label: or(label, `${at}.label`),
      description: or(description, `${at}.help`),
      ...(options && {
        options: options.map((each) => ({ ...each, name: or(each.name, `${at}.options.${each.value}`) })),
      }),
      ...(repeat && {
        settings: { ...settings, repeat: { ...repeat, addLabel: or(repeat.addLabel, `${at}.addLabel`) } },
      }),
      ...(fields && { fields: fields.map(localized) }),
    };
  }

  const at = `${starter.key}.form`;
  return {
    ...starter,
    title: or(starter.title, `${at}.title`),
    subtitle: or(starter.subtitle, `${at}.subtitle`),
    description: or(starter.description, `${at}.description`),
    confirmationMessage: or(starter.confirmationMessage, `${at}.confirmation`),
    fields: starter.fields.map(localized),
  };
}

/** Follows a link with `?starter=<key>`, once for each key. */
export function useStarterFromQuery(eventId: string, onStarter: (starter: FormStarter) => void): void {
  const { i18n: texts } = useTranslation();
  const [params, setParams] = useSearchParams();
  const key = params.get("starter");
  const { data: starters } = useQuery({ ...startersQuery(eventId), enabled: !!key });
  const followed = useRef(new Set<string>());

  const follow = useEffectEvent((wanted: string, all: FormStarter[]) => {
    // The parameter goes even when no starter matches, and replacing the history entry keeps Back
    // from returning to the link.
    setParams(
      [...params].filter(([name]) => name !== "starter"),
      { replace: true },
    );
    const starter = all.find((each) => each.key === wanted);
    if (starter && !followed.current.has(wanted)) onStarter(localizeFormStarter(starter, texts));
    followed.current.add(wanted);
  });
  useEffect(() => {
    if (key && starters) follow(key, starters);
  }, [key, starters]);
}
