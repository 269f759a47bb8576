/*
 * Supplies the form controls of the designer's side panels, for text, links, choices, sliders,
 * colours, rich text, images and social links. They are controlled: the value comes in, an edit
 * goes out through onChange, and what is shown follows from the value passed back. The colour
 * field also keeps a draft of half-typed text, and the image field tracks a running upload. Two
 * marker strings stand for a value taken from the brand kit, so the colour and image fields test
 * for them before treating the value as a colour or an address.
 */
import { Braces } from "lucide-react";
import { useEffect, useEffectEvent, useId, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { asset } from "@/kernel/asset";
import { useUpload } from "@/kernel/uploads/useUpload";
import { Button } from "@/kit/actions/Button";
import { Menu, MenuEntry } from "@/kit/actions/Menu";
import { Badge } from "@/kit/badges/Badge";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { ColorInput } from "@/kit/inputs/ColorInput";
import { Input } from "@/kit/inputs/Input";
import { RangeSlider } from "@/kit/inputs/RangeSlider";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Textarea } from "@/kit/inputs/Textarea";
import { typeOn } from "@/kit/inputs/type-on";
import { showToast } from "@/kit/popups/toast";
import { RichTextEditor, type RichTextHandle } from "@/kit/rich-text/RichTextEditor";
import { escapeHtml } from "@/kit/values/escape-html";
import { readWebAddress, toWebAddress } from "@/kit/values/web-address";
import {
  BRAND_KIT_MARKER,
  BRAND_LOGO_MARKER,
  MERGE_FIELDS,
  SOCIAL_PLATFORMS,
  testLink,
  type Align,
  type BlockData,
  type MergeField,
} from "../design-document";
import { isHexColour, type BrandKit } from "../design-style";

interface Control<Value> {
  value: Value;
  onChange: (value: Value) => void;
}
type Labelled<Value> = Control<Value> & { label: string; hint?: string };

function SmallButton({ onClick, children }: { onClick: () => void; children: ReactNode }) {
  return (
    <Button variant="tertiary" size="xs" fitContent onClick={onClick}>
      {children}
    </Button>
  );
}

export const Note = ({ children }: { children: ReactNode }) => (
  <p className="tw:text-xs tw:text-ink-soft">{children}</p>
);

export function PanelSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <fieldset className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
      <legend className="tw:mb-3 tw:w-full tw:border-t tw:border-line tw:pt-4 tw:text-sm tw:font-semibold">
        {title}
      </legend>
      {children}
    </fieldset>
  );
}

export function BrandKitBadge() {
  const { t } = useTranslation("emailDesigner");
  return (
    <span className="tw:flex">
      <Badge variant="orin" text={t("fields.fromBrandKit")} />
    </span>
  );
}

/**
 * With linksOnly the menu keeps just the fields flagged isLink, for inputs whose whole value has
 * to be a link.
 */
function MergeFieldPicker({ onPick, linksOnly }: { onPick: (field: MergeField) => void; linksOnly?: boolean }) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "mergeFields" });
  return (
    <Menu
      label={t("title")}
      placement="bottom-start"
      trigger={
        <Button variant="ghost" size="xs" fitContent className="tw:self-start" startIcon={<Braces size={14} />}>
          {t(linksOnly ? "addLink" : "add")}
        </Button>
      }
    >
      {MERGE_FIELDS.filter(({ isLink }) => isLink || !linksOnly).map((field) => (
        <MenuEntry key={field.key} onClick={() => onPick(field)}>
          {t(field.key)} <span className="tw:block tw:text-xs tw:text-ink-soft">{t(`hints.${field.key}`)}</span>
        </MenuEntry>
      ))}
    </Menu>
  );
}

type TextFieldProps = Labelled<string> & { multiline?: boolean; withMergeFields?: boolean; maxLength?: number };

export function DesignerTextField(props: TextFieldProps) {
  const { label, hint, value, onChange, multiline, withMergeFields, maxLength = 500 } = props;
  const id = useId();
  // Turns true on the first focus and stays so, because the input keeps its selection after losing
  // focus to the merge field menu.
  const hasCaret = useRef(false);
  // Replaces the selected text with the token, or adds it at the end if the input was never
  // focused. With the caret at 6 in "Hello !" and a token of 8 characters, the value becomes
  // "Hello ", the token and "!", and typeOn is given 6 + 8 = 14, the position right after the
  // token.
  function insert({ token }: MergeField) {
    const input = document.getElementById(id) as HTMLInputElement;
    const [from, to] = hasCaret.current ? [input.selectionStart!, input.selectionEnd!] : [value.length, value.length];
    onChange(value.slice(0, from) + token + value.slice(to));
    typeOn(input, from + token.length);
  }
  const field = {
    id,
    value,
    maxLength,
    onFocus: () => (hasCaret.current = true),
    onChange: ({ target }: { target: { value: string } }) => onChange(target.value),
  };
  return (
    <FormControl label={label} htmlFor={id} hint={hint}>
      {multiline ? <Textarea {...field} rows={3} autoResize /> : <Input {...field} />}
      {withMergeFields && <MergeFieldPicker onPick={insert} />}
    </FormControl>
  );
}

type LinkFieldProps = Labelled<string | undefined> & { id?: string; required?: boolean; withMergeFields?: boolean };

export function DesignerLinkField(props: LinkFieldProps) {
  const ownId = useId();
  const { id = ownId, label, hint, value = "", onChange, required, withMergeFields = true } = props;
  const { t } = useTranslation("emailDesigner");
  // The result of testLink picks the message. An empty link is an error only where required is
  // set; otherwise the entry is falsy and the hint stays visible.
  const error = { ok: "", blocked: t("issues.link_not_allowed"), empty: required && t("fields.linkRequired") }[
    testLink(value)
  ];
  // A blocked value is corrected on blur rather than while typing, when a half-typed address would
  // change under the caret. If readWebAddress gives nothing, the text stays as typed along with
  // its error. A picked merge field replaces the whole link, unlike in the text field.
  return (
    <FormControl label={label} htmlFor={id} required={required} hint={!error && hint} error={error}>
      <Input
        id={id}
        inputMode="url"
        maxLength={2000}
        placeholder={t("fields.linkPlaceholder")}
        value={value}
        onChange={({ target }) => onChange(target.value.trim())}
        onBlur={() => testLink(value) === "blocked" && onChange(readWebAddress(value) ?? value)}
      />
      {withMergeFields && <MergeFieldPicker linksOnly onPick={({ token }) => onChange(token)} />}
    </FormControl>
  );
}

export function DesignerChoiceField<Value extends string>(props: Labelled<Value> & { labels: Record<Value, string> }) {
  const { label, labels, value, onChange } = props;
  // The options follow the key order of labels, so left, center, right in DesignerAlignField is
  // also their order here.
  const options = (Object.keys(labels) as Value[]).map((each) => ({ value: each, label: labels[each] }));
  return (
    <FormControl label={<>{label}</>}>
      <SegmentedSwitch isFullWidth size="small" ariaLabel={label} options={options} value={value} onChange={onChange} />
    </FormControl>
  );
}

export function DesignerAlignField(props: Control<Align>) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  const labels = { left: t("alignLeft"), center: t("alignCenter"), right: t("alignRight") };
  return <DesignerChoiceField {...props} label={t("align")} labels={labels} />;
}

type SliderFieldProps = Labelled<number> & { min?: number; max: number; step?: number; unit?: "px" | "%" };

export function DesignerSliderField({ label, hint, unit = "px", ...slider }: SliderFieldProps) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  const shown = t(unit === "px" ? "pixelValue" : "percentValue", { value: slider.value });
  const title = (
    <span className="tw:flex tw:grow tw:justify-between">
      {label} <span className="tw:font-normal tw:text-ink-soft tw:tabular-nums">{shown}</span>
    </span>
  );
  return (
    <FormControl label={title} hint={hint}>
      <RangeSlider {...slider} ariaLabel={label} ariaValueText={shown} />
    </FormControl>
  );
}

interface ColourFieldProps {
  label: string;
  value: string | null | undefined;
  onChange: (value: string | undefined) => void;
  fallback: string;
  palette?: BrandKit["palette"];
  resettable?: boolean;
  brandColor?: string | null;
}

export function DesignerColourField(props: ColourFieldProps) {
  const { label, value, onChange, fallback, palette = [], resettable = true, brandColor } = props;
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  // Text typed so far that isn't a full colour yet. Undefined means there is no draft and the
  // input shows the stored colour.
  const [typed, setTyped] = useState<string>();
  const followsKit = value === BRAND_KIT_MARKER;
  // The marker resolves to the kit's colour. A kit without one, or an empty value, ends at
  // fallback, so the input has a colour to show.
  const shown = (followsKit ? brandColor : value) || fallback;
  // Three digits are a colour too, but more often the start of six.
  function type(text: string) {
    // A full colour is # and six digits, 7 characters, and is passed on at once. "#abc" has 4, so
    // it stays a draft that can still grow to "#abcdef".
    const isWhole = isHexColour(text) && text.length === 7;
    setTyped(isWhole ? undefined : text);
    if (isWhole) onChange(text);
  }
  // Runs on each blur inside the field, since React's onBlur bubbles. A draft such as "#abc"
  // counts as finished now and is passed on; text that isn't a colour is thrown away and the
  // stored colour shows again.
  function leave() {
    if (isHexColour(typed)) onChange(typed);
    setTyped(undefined);
  }
  return (
    <div className="tw:flex tw:flex-col tw:gap-2" onBlur={leave}>
      <ColorInput label={label} value={typed ?? shown} onChange={type} />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-1.5 tw:empty:hidden">
        {palette.map(({ name, hex }, index) => (
          <button
            key={index}
            type="button"
            title={name}
            aria-label={t("useBrandColour", { name })}
            aria-pressed={!followsKit && hex.toLowerCase() === shown.toLowerCase()}
            onClick={() => onChange(hex)}
            style={{ background: hex }}
            className="tw:size-6 tw:rounded-full tw:border tw:border-line-strong tw:ring-accent tw:ring-offset-1 tw:aria-pressed:ring-2 tw:pointer-coarse:size-9"
          />
        ))}
        {followsKit && <BrandKitBadge />}
        {brandColor && !followsKit && (
          <SmallButton onClick={() => onChange(BRAND_KIT_MARKER)}>{t("useBrandKit")}</SmallButton>
        )}
        {resettable && value && !followsKit && (
          <SmallButton onClick={() => onChange(undefined)}>{t("useEmailStyle")}</SmallButton>
        )}
      </div>
    </div>
  );
}

export function DesignerTextBlockEditor({ blockId, value, onChange }: Control<string> & { blockId: string }) {
  const { t } = useTranslation("emailDesigner");
  const editor = useRef<RichTextHandle>(null);
  const id = `email-designer-text-${blockId}`;
  // A link field becomes an anchor with a translated label, escaped because it goes into HTML;
  // other fields are inserted as the bare token.
  function insert({ key, token, isLink }: MergeField) {
    const html = isLink ? `<a href="${token}">${escapeHtml(t(`mergeFields.linkLabels.${key}`))}</a>` : token;
    // Without an editor handle there is no caret to insert at, so the field is added as a new
    // paragraph after the present text.
    if (editor.current) editor.current.insertContent(html);
    else onChange(`${value}<p>${html}</p>`);
  }
  return (
    <FormControl label={t("fields.text")} htmlFor={id}>
      <RichTextEditor
        ref={editor}
        id={id}
        aria-label={t("fields.text")}
        height={280}
        disablePlugin
        disableEmbeds
        placeholder={t("canvas.emptyText")}
        value={value}
        onChange={onChange}
      />
      <MergeFieldPicker onPick={insert} />
    </FormControl>
  );
}

type ImageFieldProps = Labelled<string> & { brandLogo?: string | null; offerBrandLogo?: boolean };

export function DesignerImageField({ label, value, onChange, brandLogo, offerBrandLogo }: ImageFieldProps) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  const id = useId();
  const { t: common } = useTranslation();
  // The address is stored in absolute form, because an email is opened outside this site, where a
  // relative path leads nowhere. One that is already absolute keeps its own host.
  const upload = useUpload((address) => onChange(new URL(asset(address), location.href).href));
  // It ends with the panel, as when another block is selected.
  const tellOfLoss = useEffectEvent(() => upload.uploading && showToast(common("uploadFailed"), "error"));
  // With empty dependencies the cleanup runs on unmount. The effect event reads upload.uploading
  // as of the latest render; a plain closure would hold the value from the first one.
  useEffect(() => () => void tellOfLoss(), []);
  // Stays below the hooks, which must run in both branches. Choosing a custom image sends an empty
  // string, which leaves this branch, so the next render shows the uploader.
  if (value === BRAND_LOGO_MARKER)
    return (
      <FormControl label={<>{label}</>} className="tw:items-start">
        {brandLogo && <img src={brandLogo} alt="" className="tw:max-h-16 tw:max-w-full" />}
        <BrandKitBadge />
        <Note>{t("brandLogoNote")}</Note>
        <SmallButton onClick={() => onChange("")}>{t("customImage")}</SmallButton>
      </FormControl>
    );
  return (
    <FormControl label={label} htmlFor={id} hint={t("imageHint")}>
      <FileUploader
        id={id}
        accept="image/png,image/jpeg,image/gif,image/webp"
        value={toWebAddress(value)}
        upload={upload}
        onFileSelect={upload.start}
        onRemove={() => {
          // An upload that finished later would write its address into the field just cleared, so
          // it is cancelled first.
          upload.cancel();
          onChange("");
        }}
      />
      <Input
        inputMode="url"
        aria-label={t("imageUrl")}
        placeholder={t("imageUrlPlaceholder")}
        value={value}
        onChange={({ target }) => onChange(target.value.trim())}
      />
      {offerBrandLogo && <SmallButton onClick={() => onChange(BRAND_LOGO_MARKER)}>{t("useBrandLogo")}</SmallButton>}
    </FormControl>
  );
}

export function DesignerSocialLinks({ value: links, onChange }: Control<BlockData<"social">["links"]>) {
  const { t } = useTranslation("emailDesigner", { keyPrefix: "fields" });
  const platforms = Object.keys(SOCIAL_PLATFORMS);
  // Position in the order of SOCIAL_PLATFORMS. An unlisted platform is found at the end of the
  // extended array, so it ranks after the listed ones instead of getting -1 and coming first.
  const rankOf = ({ platform }: { platform: string }) => [...platforms, platform].indexOf(platform);
  // Drops the platform's old link, adds the new one unless url is empty, and sorts. With a and b
  // listed, links for b and an unlisted x, and a new link for a, the ranks are 1, 2 and 0, giving
  // a, b, x. Links without a field here thus survive an edit. The sort works on a new array, so
  // links itself isn't changed.
  function change(platform: string, url = "") {
    const others = links.filter((link) => link.platform !== platform);
    onChange([...others, ...(url ? [{ platform, url }] : [])].sort((one, other) => rankOf(one) - rankOf(other)));
  }
  return (
    <PanelSection title={t("socialLinks")}>
      <Note>{t("socialHint")}</Note>
      {Object.entries(SOCIAL_PLATFORMS).map(([platform, label]) => (
        <DesignerLinkField
          key={platform}
          id={`email-designer-social-${platform}`}
          label={label}
          withMergeFields={false}
          value={links.find((link) => link.platform === platform)?.url}
          onChange={(url) => change(platform, url)}
        />
      ))}
    </PanelSection>
  );
}
