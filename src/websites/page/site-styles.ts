/**
 * The styles of every website. They are a text, so that the server needs no style sheets. The page's own width decides
 * on columns, and the colours and fonts come from the site's tokens.
 */
export const SITE_STYLES = `
.ksw { container: ksw / inline-size; background: var(--ksw-background); color: var(--ksw-text);
  font: 400 17px/1.6 var(--ksw-body-font); overflow-wrap: anywhere; min-height: 100%; isolation: isolate; }
.ksw *, .ksw *::before { box-sizing: border-box; }
.ksw :where(h1, h2, h3, p, ul, ol, dl, dd, figure, blockquote) { margin: 0; padding: 0; }
.ksw :where(ul, ol) { list-style: none; }
.ksw dt { overflow-wrap: inherit; }
.ksw :where(h1, h2, h3) { font-family: var(--ksw-heading-font); font-weight: 700; line-height: 1.15; letter-spacing: -0.01em; color: inherit; }
.ksw h1 { font-size: clamp(2.4rem, 8cqi, 5rem); }
.ksw h2 { font-size: clamp(1.7rem, 4.4cqi, 2.6rem); }
.ksw h3 { font-size: 1.2rem; }
.ksw img { display: block; max-width: 100%; }
.ksw a { color: inherit; }
.ksw :focus-visible { outline: 3px solid var(--ksw-accent); outline-offset: 2px; }

.ksw-header { display: flex; flex-wrap: wrap; align-items: center; gap: 8px 28px; padding: 18px max(20px, calc(50cqi - 560px)); }
.ksw-header a { text-decoration: none; }
.ksw-header nav { display: flex; flex-wrap: wrap; gap: 4px 22px; font-size: 0.95rem; }
.ksw-name { margin-right: auto; font: 700 1.25rem/1.3 var(--ksw-heading-font); }
.ksw-current, .ksw-languages [aria-current] { color: var(--ksw-primary); text-decoration: underline; text-underline-offset: 6px; }

.ksw main { padding-bottom: clamp(16px, 3cqi, 40px); }
.ksw-section { padding: clamp(20px, 3.4cqi, 42px) max(20px, calc(50cqi - 560px)); display: flow-root; scroll-margin-top: 20px; }
.ksw-section:has(.ksw-nothing) { display: none; }
.ksw-narrow > :is(div, p, details) + :is(div, .ksw-button), .ksw-grid h3:not(:first-child) { margin-top: 18px; }
.ksw-heading { margin-bottom: 22px !important; }
.ksw-heading + .ksw-lead { margin-top: -8px; }
.ksw-lead { max-width: 40em; margin-bottom: 22px !important; font-size: 1.15rem; white-space: pre-line; }
.ksw-narrow { max-width: 700px; }
.ksw-hidden { position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
.ksw .ksw-missing { padding-block: 12cqi; font-size: 1.8rem; text-align: center; }
.ksw-centred { text-align: center; }
.ksw-lines { white-space: pre-line; }
.ksw-large { font-size: 1.25rem; }
.ksw-quiet { display: block; opacity: 0.7; font-size: 0.95rem; }
.ksw-accent { color: var(--ksw-primary); font-weight: 600; }
.ksw-more { display: block; margin-top: 18px !important; text-align: center; }

.ksw .ksw-button { display: inline-block; border: 2px solid var(--ksw-primary); border-radius: var(--ksw-button-radius);
  padding: 11px 24px; background: var(--ksw-primary); color: var(--ksw-background); font: 600 1rem/1.4 var(--ksw-body-font);
  text-decoration: none; cursor: pointer; }
.ksw-buttons-outline .ksw-button { background: transparent; color: var(--ksw-primary); }
.ksw-buttons-soft .ksw-button { border-color: transparent; background: color-mix(in srgb, var(--ksw-primary) 16%, var(--ksw-background)); color: var(--ksw-primary); }

.ksw-is-hero { padding: 0 0 clamp(12px, 2.6cqi, 32px); }
.ksw-hero { position: relative; display: grid; align-items: end; padding: clamp(40px, 9cqi, 120px) max(20px, calc(50cqi - 560px)); background: var(--ksw-surface); }
.ksw-hero-picture { min-height: min(72cqi, 620px); color: #fff; }
.ksw-hero-picture::before { content: ""; position: absolute; inset: 0; z-index: 1; background: linear-gradient(#0001, #000c); }
.ksw-hero-image { position: absolute; inset: 0; width: 100%; height: 100%; object-fit: cover; }
.ksw-hero-text { position: relative; z-index: 2; display: grid; justify-items: start; gap: 16px; max-width: 760px; }
.ksw-hero-text .ksw-lead { margin-bottom: 8px !important; }

.ksw-grid { display: grid; gap: 24px; }
.ksw-card { display: block; overflow: hidden; border-radius: var(--ksw-card-radius); padding: 20px; background: var(--ksw-surface); text-decoration: none; }
.ksw-card > * + * { margin-top: 8px; }
.ksw-card > .ksw-wide { width: calc(100% + 40px); max-width: none; margin: -20px -20px 16px; border-radius: 0; }
a.ksw-card:hover h3 { text-decoration: underline; }
.ksw-single { max-width: 440px; margin-inline: auto; }
.ksw-wide, .ksw-square { display: block; width: 100%; aspect-ratio: 16 / 9; border: 0; border-radius: var(--ksw-card-radius); object-fit: cover; }
.ksw-square { aspect-ratio: 1; }
.ksw-no-picture { background: color-mix(in srgb, var(--ksw-text) 12%, transparent); }
.ksw-figure img { width: 100%; border-radius: var(--ksw-card-radius); }
.ksw-figure figcaption { margin-top: 8px; font-size: 0.95rem; }
output.ksw-panel { display: block; }
.ksw-panel { border-radius: var(--ksw-card-radius); padding: 28px; background: var(--ksw-surface); }
.ksw-panel .ksw-lead { margin-inline: auto; }

.ksw-tier { display: flex; flex-direction: column; align-items: start; }
.ksw-tier ul { flex: 1; margin-bottom: 12px; }
.ksw-tier li::before { content: "✓ "; color: var(--ksw-primary); }
.ksw-marked { outline: 3px solid var(--ksw-primary); }
.ksw-price { font: 700 2rem/1.2 var(--ksw-heading-font); }
.ksw-price small { font: 400 0.95rem var(--ksw-body-font); opacity: 0.7; }
.ksw-stats { display: flex; flex-wrap: wrap; justify-content: center; gap: 24px clamp(20px, 6cqi, 56px); text-align: center; }
.ksw-stats > div { display: flex; flex-direction: column-reverse; }
.ksw-stats dd { color: var(--ksw-primary); font: 700 clamp(2.2rem, 6cqi, 3.6rem)/1.1 var(--ksw-heading-font); font-variant-numeric: tabular-nums; }
.ksw-hours > div, .ksw-rows > li { display: flex; gap: 20px; border-top: 1px solid color-mix(in srgb, var(--ksw-text) 16%, transparent); padding: 12px 0; }
.ksw-hours dd, .ksw-rows > li > .ksw-accent:last-child { margin-left: auto; text-align: right; }
.ksw-logos { display: flex; flex-wrap: wrap; align-items: center; justify-content: center; gap: 28px 44px; }
.ksw-logos img { max-width: 150px; height: 56px; object-fit: contain; }

.ksw-tabs { display: flex; flex-wrap: wrap; gap: 0 8px; }
.ksw-tabs input { position: absolute; opacity: 0; }
.ksw-tabs label { border-bottom: 3px solid transparent; padding: 8px 14px; cursor: pointer; }
.ksw-tabs p { display: none; order: 1; width: 100%; padding-top: 18px; }
.ksw-tabs :checked + label { border-color: var(--ksw-primary); font-weight: 600; }
.ksw-tabs :checked + label + p { display: block; }
.ksw-tabs :focus-visible + label { outline: 3px solid var(--ksw-accent); }
.ksw-fold { border-top: 1px solid color-mix(in srgb, var(--ksw-text) 16%, transparent); padding: 14px 0; }
.ksw-fold summary { cursor: pointer; font-weight: 600; }
.ksw-fold > :not(summary) { padding-top: 8px; }

.ksw-lineup { display: flex; flex-wrap: wrap; justify-content: center; gap: 6px 22px; text-align: center; font-weight: 600; }
.ksw-lineup small { font-weight: 400; opacity: 0.7; }
.ksw-headliner { width: 100%; font: 800 clamp(1.8rem, 6cqi, 3.2rem)/1.15 var(--ksw-heading-font); text-transform: uppercase; }
.ksw-headliner small { font: 400 1rem var(--ksw-body-font); }
.ksw-rows > li > .ksw-accent:first-child { min-width: 6.5em; }
.ksw-tiles:not(:first-child), div + div > .ksw-tiles { margin-top: 14px; }
.ksw-day { margin: 28px 0 12px !important; }
.ksw-stage { margin: 20px 0 10px !important; text-align: center; font: 600 0.8rem var(--ksw-body-font) !important; letter-spacing: 0.1em !important; text-transform: uppercase; opacity: 0.75; }
.ksw-tiles { --ksw-across: 3; display: flex; flex-wrap: wrap; justify-content: center; gap: 14px; }
.ksw-tile { width: calc((100% - (var(--ksw-across) - 1) * 14px) / var(--ksw-across)); display: grid; place-items: center; aspect-ratio: 3 / 2; border-radius: var(--ksw-card-radius); padding: 12px; background: var(--ksw-surface); text-align: center; text-decoration: none; }
.ksw-tile img { max-height: 100%; object-fit: contain; }
.ksw-tiles-large { --ksw-across: 2; }

.ksw-chips { display: flex; flex-wrap: wrap; gap: 8px; margin-bottom: 22px; }
.ksw-chips a { border-radius: 99px; padding: 5px 15px; background: var(--ksw-surface); text-decoration: none; }
.ksw-chips [aria-current] { background: var(--ksw-primary); color: var(--ksw-background); }
.ksw-month { display: grid; gap: 6px; }
.ksw-month li { border-radius: 8px; padding: 10px; background: var(--ksw-surface); }
.ksw-month li a { display: block; font-weight: 600; }
.ksw-month .ksw-free { display: none; }
.ksw-checkout { width: 100%; height: 640px; border: 0; border-radius: var(--ksw-card-radius); background: #fff; }

.ksw-form { display: grid; gap: 16px; margin-bottom: 18px; }
.ksw-form label > span, .ksw-form div > span:first-child { display: block; margin-bottom: 4px; font-weight: 600; }
.ksw .ksw-input { display: flex; justify-content: space-between; width: 100%; min-height: 48px; border: 1px solid color-mix(in srgb, var(--ksw-text) 35%, transparent);
  border-radius: min(var(--ksw-button-radius), 14px); padding: 11px 14px; background: #fff; color: #18181b; font: inherit; }
.ksw .ksw-tall { min-height: 120px; }
.ksw-check { display: flex; align-items: center; gap: 10px; }
.ksw-box { width: 18px; height: 18px; border: 1px solid; border-radius: 4px; }
.ksw-trap { position: absolute; left: -9999px; }
.ksw-form .ksw-button { justify-self: start; }

.ksw-rich > * + * { margin-top: 0.8em; }
.ksw-rich :is(ul, ol) { padding-left: 1.4em; list-style: revert; }
.ksw-rich img { border-radius: var(--ksw-card-radius); }
.ksw-rich iframe { display: block; max-width: 100%; border: 0; }
.ksw-article { display: grid; gap: 20px; }

.ksw-footer { display: grid; gap: 12px 40px; padding: 40px max(20px, calc(50cqi - 560px)); background: var(--ksw-surface); font-size: 0.95rem; }
.ksw-footer address { display: grid; justify-items: start; font-style: normal; }
.ksw-networks { display: flex; flex-wrap: wrap; gap: 4px 18px; }

.ksw-placeholder { border: 1.5px dashed color-mix(in srgb, var(--ksw-text) 35%, transparent); border-radius: var(--ksw-card-radius); padding: 28px; text-align: center; opacity: 0.75; }
.ksw .ksw-edit { max-width: 100%; border: 0; border-radius: 4px; padding: 0; background: none; color: inherit; font: inherit; letter-spacing: inherit; text-align: inherit; text-transform: inherit; white-space: pre-line; cursor: text; }
.ksw .ksw-edit:hover { box-shadow: 0 0 0 2px color-mix(in srgb, currentColor 40%, transparent); }
.ksw .ksw-edit-field { width: 100%; border: 0; padding: 0; background: transparent; font: inherit; letter-spacing: inherit; text-align: inherit; outline: none; field-sizing: content; resize: none; }

@container ksw (min-width: 560px) {
  .ksw-grid-3, .ksw-columns-2, .ksw-columns-4 { grid-template-columns: repeat(2, 1fr); }
  .ksw-columns-3 { grid-template-columns: repeat(3, 1fr); }
  .ksw-footer { grid-template-columns: 1fr auto; }
}
@container ksw (min-width: 820px) {
  .ksw-grid-3 { grid-template-columns: repeat(3, 1fr); }
  .ksw-grid-4, .ksw-columns-4 { grid-template-columns: repeat(4, 1fr); }
  .ksw-tiles { --ksw-across: 5; }
  .ksw-tiles-large { --ksw-across: 3; }
  .ksw-month { grid-template-columns: repeat(7, 1fr); }
  .ksw-month li { min-height: 92px; }
  .ksw-month .ksw-free { display: block; background: color-mix(in srgb, var(--ksw-surface) 45%, transparent); }
}
@container ksw (max-width: 819px) {
  .ksw-grid-4 { grid-template-columns: repeat(2, 1fr); }
}
`;
