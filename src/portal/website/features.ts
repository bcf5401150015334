import * as channels from './channels';
import * as footer from './chrome/footer';
import * as menu from './chrome/menu';
import * as ticker from './chrome/ticker';
import * as forms from './forms';
import * as home from './home';
import * as campuses from './home/campuses';
import * as ecosystem from './home/ecosystem';
import * as latestNews from './home/news';
import * as opening from './home/opening';
import * as partners from './home/partners';
import * as programmes from './home/programmes';
import * as signup from './home/signup';
import * as teachers from './home/teachers';
import * as motion from './motion';
import * as navigation from './navigation';
import * as page from './page';
import * as about from './pages/about/about';
import * as brandKit from './pages/about/brand-kit';
import * as campus from './pages/about/campus';
import * as careers from './pages/about/careers';
import * as ecosystemPage from './pages/about/ecosystem';
import * as contact from './pages/contact/contact';
import * as thanks from './pages/contact/thanks';
import * as course from './pages/courses/course';
import * as pricing from './pages/courses/pricing';
import * as quiz from './pages/courses/quiz';
import * as article from './pages/reading/article';
import * as documentSet from './pages/reading/document-set';
import * as documents from './pages/reading/documents';
import * as news from './pages/reading/news';
import * as policy from './pages/reading/policy';
import * as preview from './preview';
import * as published from './published';
import * as siteView from './site-view';

/**
 * The website's features by their file, in the order in which their templates stand on the page. A new page is a
 * `.ts`, `.html` and `.css` of one name below `pages/`, and a line here.
 */
export const website = {
  'website/published': published,
  'website/preview': preview,
  'website/site-view': siteView,
  'website/navigation': navigation,
  'website/page': page,
  'website/forms': forms,

  'website/chrome/ticker': ticker,
  'website/chrome/menu': menu,

  'website/home': home,
  'website/home/opening': opening,
  'website/home/partners': partners,
  'website/home/programmes': programmes,
  'website/home/ecosystem': ecosystem,
  'website/home/teachers': teachers,
  'website/home/campuses': campuses,
  'website/home/news': latestNews,
  'website/home/signup': signup,

  'website/pages/courses/course': course,
  'website/pages/about/ecosystem': ecosystemPage,
  'website/pages/about/about': about,
  'website/pages/about/campus': campus,
  'website/pages/reading/news': news,
  'website/pages/reading/article': article,
  'website/pages/reading/policy': policy,
  'website/pages/reading/documents': documents,
  'website/pages/reading/document-set': documentSet,
  'website/pages/courses/pricing': pricing,
  'website/pages/about/careers': careers,
  'website/pages/courses/quiz': quiz,
  'website/pages/contact/contact': contact,
  'website/pages/contact/thanks': thanks,
  'website/pages/about/brand-kit': brandKit,

  'website/chrome/footer': footer,
  'website/channels': channels,
  'website/motion': motion,
};
