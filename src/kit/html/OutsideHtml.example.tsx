/*
 * Keeps one HTML text in state and draws it two ways, through SafeHtml and in a PreviewFrame, so
 * that both follow each edit.
 */
import { useState } from "react";
import { Textarea } from "../inputs/Textarea";
import { PreviewFrame } from "./PreviewFrame";
import { SafeHtml } from "./SafeHtml";

/**
 * Holds a page-wide style, an inline style, a link and a script, to compare how the two treat
 * them.
 */
const sample = `<style>body { font-family: Georgia; background: #fdf6e3 }</style>
<h2>Doors open at seven</h2>
<p style="color: teal; margin-left: 2em">Bring <b>photo ID</b>. <a href="https://venue.example">Find us</a></p>
<script>alert("This never runs")</script>`;

export default function OutsideHtmlExample() {
  const [html, setHtml] = useState(sample);
  return (
    <div className="tw:grid tw:items-start tw:gap-5 tw:md:grid-cols-3">
      <Textarea aria-label="HTML" rows={8} value={html} onChange={({ target }) => setHtml(target.value)} />
      <SafeHtml html={html} />
      <PreviewFrame title="Email preview" html={html} />
    </div>
  );
}
