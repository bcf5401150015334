import { filling, joinTemplates } from './join';

interface Source {
  readonly template: string;
  readonly isArea: boolean;
}

interface Split {
  /** What a visitor's page is drawn from, with an `sc-include` wherever areas have something. */
  readonly main: string;
  readonly later: readonly { readonly name: string; readonly text: string }[];
}

const [opening, closing] = ['<!--area-->', '<!--/area-->'];

/** Joins the features' templates, and takes out again whatever came from a signed-in area, also through a slot. */
export function splitTemplates(sources: readonly Source[]): Split {
  const joined = joinTemplates(sources.map(({ template, isArea }) => (isArea ? marked(template) : template)));
  const later: { name: string; text: string }[] = [];
  let [main, text, depth] = ['', '', 0];
  // Neighbours become one piece, so that a visitor's render passes all areas in a step or two.
  for (const piece of joined.replace(/<!--\/area-->\s*<!--area-->/g, '\n').split(/(<!--\/?area-->)/)) {
    if (piece === opening) depth += 1;
    else if (piece === closing) depth -= 1;
    else if (depth > 0) text += piece;
    else main += piece;
    if (depth > 0 || !text.trim()) continue;
    const name = `areas-${later.length + 1}`;
    later.push({ name, text });
    main += `<sc-if value="{{ hasAreas }}"><sc-include name="${name}"/></sc-if>`;
    text = '';
  }
  return { main, later };
}

function marked(template: string): string {
  const fillings = template.replace(
    filling,
    (_, slot: string, content: string) =>
      `<template slot="${slot}">\n${opening}${content}${closing}\n</template>\n`,
  );
  return `${opening}\n${fillings}\n${closing}`;
}
