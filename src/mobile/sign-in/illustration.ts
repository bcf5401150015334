/*
 * Builds the sign-in drawing as one SVG string while the module loads. Each tile comes from card,
 * the four tiles are gathered in cards, and loginIllustration puts that list twice, one below the
 * other, behind a clip the size of the tablet's screen. SVG paints in document order, so order
 * decides what covers what: the desk top starts at y 316 and comes after the cat and the books,
 * whose bodies reach down to 318, and hides their lower edges. The whole drawing is hidden from
 * screen readers.
 */
import { type Html, html } from '../ui/html';

/** One learning card on the tablet: a coloured picture and two lines of text. */
function card(top: number, colour: string, picture: Html): Html {
  // Shapes inside use the tile's own coordinates, and the translate moves them down together by
  // top. The coloured patch runs from 10 to 54 across and from 10 to 52 down, so a picture has to
  // be drawn around its centre at 32, 31. It comes after the patch, or the patch would cover it.
  // The two lines of text start at 64, clear of the patch, and the longer one ends at 138 of the
  // 156 units of width.
  return html`<g transform="translate(0 ${top})">
    <rect width="156" height="62" rx="10" fill="#FFFFFF"/>
    <path d="M10 14a4 4 0 0 1 4-4h30a10 10 0 0 1 10 10v22a10 10 0 0 1-10 10H20a10 10 0 0 1-10-10Z" fill="${colour}"/>
    ${picture}
    <rect x="64" y="18" width="74" height="8" rx="4" fill="#1F2E74"/>
    <rect x="64" y="34" width="48" height="7" rx="3.5" fill="#C9CDE6"/>
  </g>`;
}

/**
 * The tops rise by 74: a tile of 62 and a gap of 12. Four steps make 296, which is the offset of
 * the second copy in loginIllustration, so moving the group up by 296 puts the second copy exactly
 * where the first began. The screen shows 214 units below the first tile's top, less than one
 * list, so two copies are enough to fill it throughout such a move. Adding a tile means changing
 * that offset too: five would need 370.
 */
const cards = [
  card(
    0,
    '#FFC63F',
    html`<path d="M22 41V23l10 7 10-7v18" fill="none" stroke="#111A48" stroke-width="4" stroke-linecap="round" stroke-linejoin="round"/>`,
  ),
  card(
    74,
    '#9FD6B4',
    html`<circle cx="32" cy="31" r="9" fill="#111A48"/><circle cx="35" cy="28" r="3" fill="#FFFFFF"/>`,
  ),
  card(
    148,
    '#F4845F',
    html`<path d="M25 22l16 9-16 9Z" fill="#111A48" stroke="#111A48" stroke-width="3" stroke-linejoin="round"/>`,
  ),
  card(
    222,
    '#D9F0EC',
    html`<path d="M23 32l6 6 12-14" fill="none" stroke="#0B7D74" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>`,
  ),
];

/** A desk with a tablet whose cards go by, and a cat that watches them. Its moves stand in the style sheet. */
export const loginIllustration = html`<svg class="login-illustration" viewBox="0 0 520 400" aria-hidden="true" focusable="false">
  <defs><clipPath id="login-screen"><rect x="180" y="72" width="172" height="224" rx="10"/></clipPath></defs>
  <ellipse cx="262" cy="190" rx="226" ry="158" fill="#F1EBDD"/>

  <path class="move-trail" d="M352 112c44-4 66-26 88-50" fill="none" stroke="#8589A3" stroke-width="3" stroke-linecap="round" stroke-dasharray="2 10"/>
  <g class="move-plane">
    <path d="M434 66l58-34-18 58-16-14Z" fill="#FFFFFF"/>
    <path d="M492 32l-34 44-4 20-6-24Z" fill="#C9CDE6"/>
    <path d="M434 66l58-34-44 40Z" fill="#E9ECF9"/>
  </g>

  <g>
    <rect x="166" y="54" width="200" height="262" rx="22" fill="#1F2E74"/>
    <circle cx="266" cy="64" r="3" fill="#8589A3"/>
    <rect x="180" y="72" width="172" height="224" rx="10" fill="#E9ECF9"/>
    <g clip-path="url(#login-screen)"><g transform="translate(188 82)"><g class="move-cards">${cards}<g transform="translate(0 296)">${cards}</g></g></g></g>
  </g>

  <g>
    <path class="move-tail" d="M72 306c-36 4-44-34-22-46" fill="none" stroke="#1A1F3D" stroke-width="15" stroke-linecap="round"/>
    <path d="M66 318c0-62 18-92 46-92s46 30 46 92Z" fill="#1A1F3D"/>
    <path d="M92 318c0-34 8-54 20-54s20 20 20 54Z" fill="#FFFFFF"/>
    <g class="move-head">
      <path d="M72 204l-2-44 28 20ZM152 204l2-44-28 20Z" fill="#1A1F3D" stroke="#1A1F3D" stroke-width="6" stroke-linejoin="round"/>
      <path d="M78 190l-1-18 12 9ZM146 190l1-18-12 9Z" fill="#F4845F"/>
      <ellipse cx="112" cy="208" rx="46" ry="37" fill="#1A1F3D"/>
      <ellipse cx="112" cy="222" rx="20" ry="15" fill="#FFFFFF"/>
      <g class="move-eyes"><ellipse cx="96" cy="202" rx="8" ry="9" fill="#FFC63F"/><ellipse cx="130" cy="202" rx="8" ry="9" fill="#FFC63F"/><ellipse cx="99" cy="202" rx="3.4" ry="6.4" fill="#111A48"/><ellipse cx="133" cy="202" rx="3.4" ry="6.4" fill="#111A48"/></g>
      <path d="M107 215h10l-5 6Z" fill="#F4845F" stroke="#F4845F" stroke-width="2" stroke-linejoin="round"/>
      <path d="M112 221c0 6-8 7-10 3M112 221c0 6 8 7 10 3" fill="none" stroke="#7A2E22" stroke-width="2.4" stroke-linecap="round"/>
    </g>
  </g>

  <g>
    <path d="M384 290h96a6 6 0 0 1 6 6v16a6 6 0 0 1-6 6h-96Z" fill="#0B7D74"/><rect x="384" y="290" width="14" height="28" fill="#095F58"/><rect x="414" y="298" width="44" height="11" rx="3" fill="#FFFFFF"/>
    <path d="M392 264h84a6 6 0 0 1 6 6v14a6 6 0 0 1-6 6h-84Z" fill="#F4845F"/><rect x="392" y="264" width="13" height="26" fill="#8A3617"/><rect x="420" y="271" width="36" height="11" rx="3" fill="#FFFFFF"/>
    <path d="M386 240h78a6 6 0 0 1 6 6v12a6 6 0 0 1-6 6h-78Z" fill="#9FD6B4"/><rect x="386" y="240" width="13" height="24" fill="#095F58"/>
  </g>
  <g class="move-pencil">
    <rect x="411" y="150" width="18" height="62" fill="#FFC63F"/><rect x="411" y="150" width="6" height="62" fill="#D68F00"/>
    <path d="M411 212h18l-9 24Z" fill="#F3C39B"/><path d="M416 226h8l-4 10Z" fill="#111A48"/>
    <rect x="411" y="142" width="18" height="9" fill="#C9CDE6"/><path d="M411 142v-5a9 9 0 0 1 18 0v5Z" fill="#F4845F"/>
  </g>

  <rect x="24" y="316" width="472" height="16" rx="8" fill="#E2B98C"/>
  <path d="M52 332h16v68H52ZM452 332h16v68h-16Z" fill="#C9986A"/>
  <g class="move-bag">
    <path d="M338 332v14M394 332v14" stroke="#111A48" stroke-width="5"/>
    <path d="M322 362c0-14 10-22 24-22h40c14 0 24 8 24 22v38h-88Z" fill="#1F2E74"/>
    <path d="M336 374a8 8 0 0 1 8-8h44a8 8 0 0 1 8 8v26h-60Z" fill="#FFC63F"/>
    <rect x="360" y="366" width="12" height="12" rx="3" fill="#111A48"/>
  </g>
</svg>`;
